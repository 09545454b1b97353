import { UseCase } from '@/core/use_cases/use_case'
import type { PhoneNumber } from '@/domain/entities/verification/phone_number'
import type { PasswordRecoveryRepository } from '@/domain/repositories/password_recovery_repository'

/** Has the first code sent to the phone; answers the token that goes back with it. */
export class InitiatePasswordRecoveryUseCase extends UseCase<string, PhoneNumber> {
  constructor(private readonly recovery: PasswordRecoveryRepository) {
    super()
  }

  call(phoneNumber: PhoneNumber) {
    return this.recovery.initiateRecovery(phoneNumber)
  }
}
