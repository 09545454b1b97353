/*
 * Starts a change of the account's phone number: the new number goes to the repository, whose
 * result, with the challenge for the next step, comes back unchanged.
 */
import { AccountUseCase } from '@/core/use_cases/account_use_case'
import type { PhoneChangeChallenge } from '@/domain/entities/account/phone_change_challenge'
import type { PhoneNumber } from '@/domain/entities/verification/phone_number'
import type { AccountRepository } from '@/domain/repositories/account_repository'

export class RequestPhoneChangeUseCase extends AccountUseCase<PhoneChangeChallenge, PhoneNumber> {
  constructor(private readonly account: AccountRepository) {
    super()
  }

  protected execute(newNumber: PhoneNumber) {
    return this.account.requestPhoneChange(newNumber)
  }
}
