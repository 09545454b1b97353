import { PushPlatform } from '@/domain/notifications/push_platform'

/** For tests: push messages come to `identifier` as long as there is one. */
export class MemoryPushPlatform extends PushPlatform {
  readonly isAvailable = true
  identifier: string | null = null

  async register(): Promise<string> {
    this.identifier ??= 'phone'
    return this.identifier
  }

  async unregister(): Promise<void> {
    this.identifier = null
  }
}
