import type { SecureTimeService } from '@/application/device/secure_time_service'
import { SocketPushException } from '@/application/socket/socket_push_exception'
import type { ChatCooldownRepository } from '@/domain/chat/chats/chat_cooldown_repository'
import type { ChatQuotaGroup } from '@/domain/chat/chats/chat_quota_group'
import { wait } from '@/platform/promises/wait'

const longest = 60_000

/** Keeps the pauses that the chat service demands of an account (rate limit), even after a restart. */
export class ChatCooldownService {
  constructor(
    private readonly cooldowns: ChatCooldownRepository,
    private readonly time: Pick<SecureTimeService, 'now'>,
  ) {}

  /** Returns how long the account must still wait; 0 if it may send. */
  async remainingMs(accountId: string, group: ChatQuotaGroup): Promise<number> {
    return withinLimits((await this.cooldowns.notBefore(accountId, group)) - this.time.now())
  }

  /** Calls `send` as soon as the account may send, and stores the next pause if the service demands one. */
  async keep<T>(accountId: string, group: ChatQuotaGroup, send: () => Promise<T>): Promise<T> {
    for (let pause = await this.remainingMs(accountId, group); pause > 0; ) {
      await wait(pause)
      // Other requests may have been refused meanwhile, which prolongs the pause.
      pause = await this.remainingMs(accountId, group)
    }
    try {
      return await send()
    } catch (error) {
      if (error instanceof SocketPushException && error.retryableRejection) {
        await this.record(accountId, group, error.retryAfterMs)
      }
      throw error
    }
  }

  /** Stores a pause. `retryAfterMs`: its length according to the service; null if the service has not named it. */
  record(accountId: string, group: ChatQuotaGroup, retryAfterMs: number | null): Promise<void> {
    return this.cooldowns.extend(accountId, group, this.time.now() + withinLimits(retryAfterMs ?? 1_000))
  }
}

function withinLimits(delay: number): number {
  return Math.min(Math.max(delay, 0), longest)
}
