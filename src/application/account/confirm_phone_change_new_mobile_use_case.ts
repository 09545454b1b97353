import { AccountContext } from '@/core/context/account_context'
import { mapResult } from '@/core/errors/result'
import { AccountUseCase } from '@/core/use_cases/account_use_case'
import type { AccountRepository, PhoneChangeCode } from '@/domain/account/account_repository'
import type { PhoneNumber } from '@/domain/account/phone_number'
import type { AuthStateManager } from './auth_state_manager'

export interface ConfirmPhoneChangeNewMobileParams extends PhoneChangeCode {
  newNumber: PhoneNumber
}

/** Confirms the account's new phone number, and stores it on this device even if the page has been closed meanwhile. */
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
    const changed = await this.account.confirmPhoneChangeNewMobile(proof, newNumber)
    if (changed.ok) await this.accounts.updateAccountMobile(AccountContext.currentId, newNumber.fullNumber)
    return changed
  }
}

/** Stores a new number if the answer that confirms it was lost: the old one would sign in to an empty account. */
export class RecallNewMobileUseCase extends AccountUseCase<void> {
  constructor(
    private readonly account: Pick<AccountRepository, 'recallNewMobile'>,
    private readonly accounts: Pick<AuthStateManager, 'updateAccountMobile'>,
  ) {
    super()
  }

  protected async execute() {
    const recalled = await this.account.recallNewMobile()
    if (recalled.ok && recalled.value) {
      await this.accounts.updateAccountMobile(AccountContext.currentId, recalled.value)
    }
    return mapResult(recalled, () => {})
  }
}
