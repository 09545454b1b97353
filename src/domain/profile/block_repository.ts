import type { Result } from '@/core/errors/result'

export interface BlockedUserPage {
  readonly userIds: readonly string[]
  /** Null on the last page. */
  readonly nextCursor: string | null
}

/** Whom the account has blocked, as the chat service knows it. */
export abstract class BlockRepository {
  /** Answers whether the user is blocked now; so does `unblockUser`. */
  abstract blockUser(userId: string): Promise<Result<boolean>>
  abstract unblockUser(userId: string): Promise<Result<boolean>>
  /** In the order in which they were blocked. */
  abstract getBlockedUsers(cursor: string | null): Promise<Result<BlockedUserPage>>
}
