import { UseCase } from '@/core/use_cases/use_case'
import type { PhoneNumber } from '@/domain/entities/verification/phone_number'
import type { VerificationRepository } from '@/domain/repositories/verification_repository'

/** Has a code sent to the number; answers the token that goes back with it. */
export class RequestVerificationCodeUseCase extends UseCase<string, PhoneNumber> {
  constructor(private readonly verification: VerificationRepository) {
    super()
  }

  call(phoneNumber: PhoneNumber) {
    return this.verification.requestVerificationCode(phoneNumber)
  }
}
