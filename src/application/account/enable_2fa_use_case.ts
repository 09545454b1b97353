import { AccountUseCase } from '@/core/use_cases/account_use_case'
import type { VerificationRepository } from '@/domain/account/verification_repository'

export interface Enable2FAParams {
  readonly password: string
  /** The address to which codes are sent if the password is forgotten. */
  readonly email: string
}

/** Turns two-step verification on: signing in asks for this password, besides the code. */
export class Enable2FAUseCase extends AccountUseCase<void, Enable2FAParams> {
  constructor(private readonly verification: Pick<VerificationRepository, 'enable2FA'>) {
    super()
  }

  protected execute({ password, email }: Enable2FAParams) {
    return this.verification.enable2FA(password, email)
  }
}
