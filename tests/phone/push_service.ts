import type { BrowserContext, CDPSession, Page, Route } from 'playwright-core'
import type { PushMessage } from '../../local_services/frame/push_outbox'
import type { ServedClient } from './serve_client'

/** The settings that a build needs for push messages. */
export const pushSettings = {
  TAVORA_PUSH_PROJECT_ID: 'tavora-test',
  TAVORA_PUSH_APP_ID: '1:1:web:1',
  TAVORA_PUSH_API_KEY: 'key',
  TAVORA_PUSH_SENDER_ID: '1',
  TAVORA_PUSH_PUBLIC_KEY:
    'BFyb6zq7uUqTrWqyt5ZJCjZBCoh2zBcbzWlh2B0uyzUgh1MfCN7AWbCRX3nqpBnTEXKNqpLR5ZFwqCLbaKpXXoI',
}

/**
 * Replaces the push service between our services and the browser of one phone, because no test browser reaches the real
 * one. It gives out identifiers, and delivers what is pushed to them, even while the application is closed.
 */
export class PushService {
  private readonly registered = new Set<string>()
  /** Resolves after the last delivery. Messages are delivered in the order in which they were pushed. */
  private delivered: Promise<unknown> = Promise.resolve()

  private constructor(
    private readonly tools: CDPSession,
    private readonly workers: Map<string, { registrationId: string; scopeURL: string }>,
  ) {}

  static async start(page: Page, { services }: ServedClient): Promise<PushService> {
    const context = page.context()
    // Uses an empty page, which stays open when the application is closed, and does not count as one of its windows.
    const tools = await context.newCDPSession(await context.newPage())
    const workers = new Map<string, { registrationId: string; scopeURL: string }>()
    tools.on('ServiceWorker.workerRegistrationUpdated', ({ registrations }) => {
      for (const registration of registrations) {
        if (registration.isDeleted) workers.delete(registration.registrationId)
        else workers.set(registration.registrationId, registration)
      }
    })
    await tools.send('ServiceWorker.enable')

    const pushes = new PushService(tools, workers)
    await pushes.answer(context)
    await context.addInitScript(standInForSubscriptions)
    await page.evaluate(standInForSubscriptions)
    const stop = services.outbox.listen((message) => pushes.take(message))
    context.once('close', stop)
    return pushes
  }

  /** Ends all registrations, as browsers do when their user withdraws the permission. */
  forget() {
    this.registered.clear()
  }

  /** Resolves once everything that was pushed has reached the phone. */
  async settle() {
    await this.delivered
  }

  private take({ pushIdentifier, data }: PushMessage) {
    if (!this.registered.has(pushIdentifier)) return
    this.delivered = this.delivered.then(async () => {
      for (const { registrationId, scopeURL } of this.workers.values()) {
        const message = { from: pushSettings.TAVORA_PUSH_SENDER_ID, fcmMessageId: data.eventId, data }
        const { origin } = new URL(scopeURL)
        await this.tools.send('ServiceWorker.deliverPushMessage', {
          origin,
          registrationId,
          data: JSON.stringify(message),
        })
      }
    })
    // Fails if the phone was closed meanwhile.
    this.delivered.catch(() => undefined)
  }

  private async answer(context: BrowserContext) {
    await context.route('https://firebaseinstallations.googleapis.com/**', async (route) => {
      const request = route.request()
      const [, known] = /installations\/([^/]+)/.exec(request.url()) ?? []
      const fid: string = known ?? request.postDataJSON().fid
      // The token is the id of the installation, so that the next route can recognise the installation by it.
      const authToken = { token: fid, expiresIn: '604800s' }
      await json(route, known ? authToken : { name: fid, fid, refreshToken: 'refresh', authToken })
    })
    await context.route('https://fcmregistrations.googleapis.com/**', async (route) => {
      const request = route.request()
      const fid = (await request.headerValue('x-goog-firebase-installations-auth'))?.replace('FIS ', '') ?? ''
      if (request.method() === 'DELETE') this.registered.delete(fid)
      else this.registered.add(fid)
      await json(route, { name: `projects/tavora-test/registrations/${fid}` })
    })
  }
}

const json = (route: Route, body: object) =>
  route.fulfill({ json: body, headers: { 'access-control-allow-origin': '*' } })

/** Runs in the page. Replaces push subscriptions, for which the browser would ask a server that tests cannot reach. */
function standInForSubscriptions() {
  const name = 'push subscription'
  const subscription = {
    endpoint: 'https://push.invalid/phone',
    getKey: () => new Uint8Array(16).buffer,
    unsubscribe: async () => {
      localStorage.removeItem(name)
      return true
    },
  }
  const { prototype } = PushManager
  Object.assign(prototype, {
    subscribe: async () => {
      if (Notification.permission !== 'granted') throw new DOMException('No permission', 'NotAllowedError')
      localStorage.setItem(name, 'yes')
      return subscription
    },
    getSubscription: async () => {
      // The subscription ends with the permission.
      if (Notification.permission !== 'granted') localStorage.removeItem(name)
      return localStorage.getItem(name) && subscription
    },
  })
}
