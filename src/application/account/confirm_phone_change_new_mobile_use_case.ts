import { AccountContext } from '@/core/context/account_context'
import { AccountUseCase } from '@/core/use_cases/account_use_case'
import type { AccountRepository, PhoneChangeCode } from '@/domain/account/account_repository'
import type { PhoneNumber } from '@/domain/account/phone_number'
import type { AuthStateManager } from './auth_state_manager'

export interface ConfirmPhoneChangeNewMobileParams extends PhoneChangeCode {
  newNumber: PhoneNumber
}

/** Proves the new number, which is the account's from then on: here too, whether or not a page still waits. */
export class ConfirmPhoneChangeNewMobileUseCase extends AccountUseCase<
  void,
  ConfirmPhoneChangeNewMobileParams
> {
  constructor(
    private readonly account: Pick<AccountRepository, 'confirmPhoneChangeNewMobile'>,
    private readonly accounts: Pick<AuthStateManager, 'updateAccountMobile'>,
  ) {
    super()
  }

  protected async execute({ newNumber, ...proof }: ConfirmPhoneChangeNewMobileParams) {
    const changed = await this.account.confirmPhoneChangeNewMobile(proof)
    if (changed.ok) await this.accounts.updateAccountMobile(AccountContext.currentId, newNumber.fullNumber)
    return changed
  }
}
