import type { SecureTimeService } from '@/application/device/secure_time_service'
import { SocketPushException } from '@/application/socket/socket_push_exception'
import type { ChatCooldownRepository } from '@/domain/chat/chats/chat_cooldown_repository'
import type { ChatQuotaGroup } from '@/domain/chat/chats/chat_quota_group'
import { wait } from '@/platform/promises/wait'

const longest = 60_000

/** Keeps an account silent for as long as the chat service has asked it to, also over a restart. */
export class ChatCooldownService {
  constructor(
    private readonly cooldowns: ChatCooldownRepository,
    private readonly time: Pick<SecureTimeService, 'now'>,
  ) {}

  /** 0 when it may go on. */
  async remainingMs(accountId: string, group: ChatQuotaGroup): Promise<number> {
    return withinLimits((await this.cooldowns.notBefore(accountId, group)) - this.time.now())
  }

  /** Does it once the account may go on, and remembers the next pause when the service asks for one. */
  async keep<T>(accountId: string, group: ChatQuotaGroup, send: () => Promise<T>): Promise<T> {
    for (let pause = await this.remainingMs(accountId, group); pause > 0; ) {
      await wait(pause)
      // Others can have been refused meanwhile, and it goes on.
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

  /** `retryAfterMs` is what the service has said; null when it has not said how long. */
  record(accountId: string, group: ChatQuotaGroup, retryAfterMs: number | null): Promise<void> {
    return this.cooldowns.extend(accountId, group, this.time.now() + withinLimits(retryAfterMs ?? 1_000))
  }
}

function withinLimits(delay: number): number {
  return Math.min(Math.max(delay, 0), longest)
}
