/*
 * Contract for listing, storing and removing accounts, with each outcome wrapped in a `Result`;
 * removal takes only the id.
 */
import type { Result } from '@/core/errors/result'
import type { UserAccount } from './user_account'

export abstract class UserAccountRepository {
  abstract getAll(): Promise<Result<UserAccount[]>>
  abstract upsert(account: UserAccount): Promise<Result<void>>
  abstract delete(userId: string): Promise<Result<void>>
}
