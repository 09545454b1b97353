import { type Result, success } from '@/core/errors/result'
import { AccountUseCase } from '@/core/use_cases/account_use_case'
import type { VerificationRepository } from '@/domain/account/verification_repository'

export interface Disable2FAParams {
  readonly currentPassword: string
}

/** Turns two-step verification off: signing in no longer asks for a password. */
export class Disable2FAUseCase extends AccountUseCase<void, Disable2FAParams> {
  constructor(private readonly verification: Pick<VerificationRepository, 'disable2FA'>) {
    super()
  }

  protected async execute({ currentPassword }: Disable2FAParams): Promise<Result<void>> {
    const disabled = await this.verification.disable2FA(currentPassword)
    // It is off already, which counts as a success. Otherwise, this device would go on showing it as turned on.
    const wasOff = !disabled.ok && disabled.failure.messageKey === 'errors.2fa_not_enabled'
    return wasOff ? success() : disabled
  }
}
