import { AccountUseCase } from '@/core/use_cases/account_use_case'
import type { AccountRepository, PhoneChangeCode } from '@/domain/repositories/account_repository'

export interface ConfirmPhoneChangeCurrentMobileParams extends PhoneChangeCode {
  currentPassword: string | null
}

/** Proves the present number. Answers the token of the code that went to the new one. */
export class ConfirmPhoneChangeCurrentMobileUseCase extends AccountUseCase<
  string | null,
  ConfirmPhoneChangeCurrentMobileParams
> {
  constructor(private readonly account: AccountRepository) {
    super()
  }

  protected execute({ currentPassword, ...proof }: ConfirmPhoneChangeCurrentMobileParams) {
    return this.account.confirmPhoneChangeCurrentMobile(proof, currentPassword)
  }
}
