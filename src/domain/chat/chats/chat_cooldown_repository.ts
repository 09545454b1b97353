import type { ChatQuotaGroup } from './chat_quota_group'

/** When an account may next send a kind of traffic of which it has sent too much. Times are milliseconds since the epoch. */
export abstract class ChatCooldownRepository {
  /** 0 when nothing holds it up. */
  abstract notBefore(accountId: string, group: ChatQuotaGroup): Promise<number>
  /** A later time that is stored already stays. */
  abstract extend(accountId: string, group: ChatQuotaGroup, deadline: number): Promise<void>
}
