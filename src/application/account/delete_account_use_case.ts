import { AccountContext } from '@/core/context/account_context'
import { AccountUseCase } from '@/core/use_cases/account_use_case'
import type { AccountRepository } from '@/domain/account/account_repository'
import type { DeletedAccounts } from './deleted_accounts'

export interface DeleteAccountParams {
  code: string
  otpToken: string
}

/** Deletes the account for good at the service, then forgets it here, whether or not a page still waits. */
export class DeleteAccountUseCase extends AccountUseCase<void, DeleteAccountParams> {
  constructor(
    private readonly account: Pick<AccountRepository, 'deleteAccount'>,
    private readonly deletedAccounts: Pick<DeletedAccounts, 'forget'>,
  ) {
    super()
  }

  protected async execute({ code, otpToken }: DeleteAccountParams) {
    const deleted = await this.account.deleteAccount(code, otpToken)
    if (deleted.ok) await this.deletedAccounts.forget(AccountContext.currentId)
    return deleted
  }
}
