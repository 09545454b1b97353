import { NetworkException } from '@/core/exceptions/server_exception'
import { PushPlatform } from '@/domain/notifications/push_platform'
import { onceDone } from '@/platform/promises/once_done'

const {
  TAVORA_PUSH_PROJECT_ID: projectId,
  TAVORA_PUSH_APP_ID: appId,
  TAVORA_PUSH_API_KEY: apiKey,
  TAVORA_PUSH_SENDER_ID: messagingSenderId,
  TAVORA_PUSH_PUBLIC_KEY: publicKey,
} = import.meta.env

/** Subscribes to the browser's push messages, through the messaging project that is set in the build. */
export class BrowserPushPlatform extends PushPlatform {
  readonly isAvailable = Boolean(projectId) && 'PushManager' in globalThis && 'serviceWorker' in navigator

  private readonly client = onceDone(async () => {
    const { PushClient } = await import('./push_client')
    return new PushClient({ projectId, appId, apiKey, messagingSenderId }, publicKey)
  })

  async register(): Promise<string> {
    const worker = await navigator.serviceWorker.ready
    const client = await this.client()
    try {
      return await client.register(worker)
    } catch (error) {
      throw isUnreachable(error) ? new NetworkException('push_service_unreachable', String(error)) : error
    }
  }

  async unregister(): Promise<void> {
    const worker = await navigator.serviceWorker?.getRegistration()
    const subscription = await worker?.pushManager?.getSubscription()
    await subscription?.unsubscribe()
  }
}

/** Whether the messaging project's servers could not be reached. Some networks and some phones block them. */
const isUnreachable = (error: unknown) => /failed to fetch|app-offline/i.test(String(error))
