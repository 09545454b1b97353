import { AccountContext } from '@/core/context/account_context'
import { UnansweredFailure } from '@/core/errors/failure'
import { type Result, success } from '@/core/errors/result'
import { AccountUseCase } from '@/core/use_cases/account_use_case'
import type { AccountRepository } from '@/domain/account/account_repository'
import type { DeletedAccounts } from './deleted_accounts'

export interface DeleteAccountParams {
  code: string
  otpToken: string
}

/** Deletes the account at the service, and then its data on this device, even if the page has been closed meanwhile. */
export class DeleteAccountUseCase extends AccountUseCase<void, DeleteAccountParams> {
  constructor(
    private readonly account: Pick<AccountRepository, 'deleteAccount'>,
    private readonly deletedAccounts: Pick<DeletedAccounts, 'expect' | 'forget' | 'settle'>,
  ) {
    super()
  }

  protected execute({ code, otpToken }: DeleteAccountParams): Promise<Result<void>> {
    const accountId = AccountContext.currentId
    const send = () => this.account.deleteAccount(code, otpToken)
    return this.deletedAccounts.expect(accountId, async () => {
      const first = await send()
      const deleted = !first.ok && first.failure instanceof UnansweredFailure ? await send() : first
      if (!deleted.ok) return (await this.deletedAccounts.settle(accountId)) ? success() : deleted
      await this.deletedAccounts.forget(accountId)
      return deleted
    })
  }
}
