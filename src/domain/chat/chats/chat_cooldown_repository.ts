import type { ChatQuotaGroup } from './chat_quota_group'

/** Stores when an account may send again after it has exceeded a rate limit. Times are milliseconds since the epoch. */
export abstract class ChatCooldownRepository {
  /** Returns 0 if no such time is stored. */
  abstract notBefore(accountId: string, group: ChatQuotaGroup): Promise<number>
  /** Stores the deadline, unless a later one is stored already. */
  abstract extend(accountId: string, group: ChatQuotaGroup, deadline: number): Promise<void>
}
