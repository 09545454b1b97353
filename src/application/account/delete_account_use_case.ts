import { AccountContext } from '@/core/context/account_context'
import { AuthenticationFailure, UnansweredFailure } from '@/core/errors/failure'
import { type Result, success } from '@/core/errors/result'
import { AccountUseCase } from '@/core/use_cases/account_use_case'
import type { AccountRepository } from '@/domain/account/account_repository'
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
    private readonly deletedAccounts: Pick<DeletedAccounts, 'forget'>,
  ) {
    super()
  }

  protected async execute({ code, otpToken }: DeleteAccountParams): Promise<Result<void>> {
    const send = () => this.account.deleteAccount(code, otpToken)
    const first = await send()
    const isOpen = !first.ok && first.failure instanceof UnansweredFailure
    const deleted = isOpen ? await send() : first
    if (!deleted.ok && !(deleted.failure instanceof AuthenticationFailure)) {
      this.isUnanswered ||= deleted.failure instanceof UnansweredFailure
      return deleted
    }
    // Its sign-in has ended since the first try: the service knows no such account any more. Only where that was a moment
    // ago is it sure enough to throw away what is here.
    if (!deleted.ok && !isOpen) return this.isUnanswered ? success() : deleted
    await this.deletedAccounts.forget(AccountContext.currentId)
    return success()
  }
}
