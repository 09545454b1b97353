import { AccountContext } from '@/core/context/account_context'
import { UnansweredFailure } from '@/core/errors/failure'
import { type Result, success, valueOr } from '@/core/errors/result'
import { AccountUseCase } from '@/core/use_cases/account_use_case'
import type { AccountRepository } from '@/domain/account/account_repository'
import type { UserProfileRepository } from '@/domain/profile/user_profile_repository'
import type { DeletedAccounts } from './deleted_accounts'

export interface DeleteAccountParams {
  code: string
  otpToken: string
}

/** Deletes the account for good at the service, then forgets it here, whether or not a page still waits. */
export class DeleteAccountUseCase extends AccountUseCase<void, DeleteAccountParams> {
  private isUnanswered = false

  constructor(
    private readonly account: Pick<AccountRepository, 'deleteAccount'>,
    private readonly profiles: Pick<UserProfileRepository, 'getRemote'>,
    private readonly deletedAccounts: Pick<DeletedAccounts, 'forget'>,
  ) {
    super()
  }

  protected async execute({ code, otpToken }: DeleteAccountParams): Promise<Result<void>> {
    const send = () => this.account.deleteAccount(code, otpToken)
    let deleted = await send()
    if (!deleted.ok && deleted.failure instanceof UnansweredFailure) {
      this.isUnanswered = true
      deleted = await send()
    }
    if (!deleted.ok && !(this.isUnanswered && (await this.isGone()))) return deleted
    await this.deletedAccounts.forget(AccountContext.currentId)
    return success()
  }

  /**
   * That the service takes its sign-in no more can have other reasons, and what is here, keys among it, could not be had
   * again. Everybody may ask whether there is such a user.
   */
  private async isGone(): Promise<boolean> {
    return valueOr(await this.profiles.getRemote(AccountContext.currentId), null)?.isDeleted ?? false
  }
}
