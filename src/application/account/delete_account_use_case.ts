import { AccountContext } from '@/core/context/account_context'
import { AccountUseCase } from '@/core/use_cases/account_use_case'
import type { AccountRepository } from '@/domain/account/account_repository'
import type { AuthStateManager } from './auth_state_manager'

export interface DeleteAccountParams {
  code: string
  otpToken: string
}

/** Deletes the account for good at the service, then signs it out here, whether or not a page still waits. */
export class DeleteAccountUseCase extends AccountUseCase<void, DeleteAccountParams> {
  constructor(
    private readonly account: Pick<AccountRepository, 'deleteAccount'>,
    private readonly accounts: Pick<AuthStateManager, 'logoutAccount'>,
  ) {
    super()
  }

  protected async execute({ code, otpToken }: DeleteAccountParams) {
    const deleted = await this.account.deleteAccount(code, otpToken)
    if (deleted.ok) await this.accounts.logoutAccount(AccountContext.currentId)
    return deleted
  }
}
