import type { Result } from '@/core/errors/result'

export interface BlockedUserPage {
  readonly userIds: readonly string[]
  /** Null on the last page. */
  readonly nextCursor: string | null
}

/** Blocks users for the account. The list of blocked users is stored by the chat service. */
export abstract class BlockRepository {
  /** Returns whether the user is blocked now. So does `unblockUser`. */
  abstract blockUser(userId: string): Promise<Result<boolean>>
  abstract unblockUser(userId: string): Promise<Result<boolean>>
  /** Returns the blocked users in the order in which they were blocked. */
  abstract getBlockedUsers(cursor: string | null): Promise<Result<BlockedUserPage>>
}
