import type { Guard } from '@/core/errors/guard'
import type { Result } from '@/core/errors/result'
import { UserAccount } from '@/domain/account/user_account'
import { UserAccountRepository } from '@/domain/account/user_account_repository'
import type { UserAccountDao } from './user_account_dao'

export class UserAccountRepositoryImpl extends UserAccountRepository {
  constructor(
    private readonly accounts: UserAccountDao,
    private readonly guard: Guard,
  ) {
    super()
  }

  getAll(): Promise<Result<UserAccount[]>> {
    return this.guard.runAsync(
      async () =>
        (await this.accounts.getAll()).map((row) => new UserAccount(row.user_id, row.mobile_number)),
      { context: 'UserAccountRepository.getAll' },
    )
  }

  upsert({ userId, mobileNumber }: UserAccount): Promise<Result<void>> {
    return this.guard.runAsync(() => this.accounts.addOrUpdate(userId, mobileNumber), {
      context: 'UserAccountRepository.upsert',
    })
  }

  delete(userId: string): Promise<Result<void>> {
    return this.guard.runAsync(
      async () => {
        await this.accounts.deleteById(userId)
      },
      { context: 'UserAccountRepository.delete' },
    )
  }
}
