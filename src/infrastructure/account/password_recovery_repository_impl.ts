import type { Guard } from '@/core/errors/guard'
import { PasswordRecoveryRepository, type PasswordReset } from '@/domain/account/password_recovery_repository'
import type { PhoneNumber } from '@/domain/account/phone_number'
import type { SentCode } from '@/domain/account/verification_repository'
import type { PasswordRecoveryRemoteDataSource } from './password_recovery_remote_data_source'

export class PasswordRecoveryRepositoryImpl extends PasswordRecoveryRepository {
  constructor(
    private readonly remote: PasswordRecoveryRemoteDataSource,
    private readonly guard: Guard,
  ) {
    super()
  }

  initiateRecovery({ fullNumber }: PhoneNumber) {
    return this.run('initiateRecovery', () => this.remote.initiateRecovery(fullNumber))
  }

  validateSmsCode({ phoneNumber, code, otpToken }: SentCode) {
    return this.run('validateSmsCode', () =>
      this.remote.validateSmsCode({ mobile: phoneNumber.fullNumber, code, otpToken }),
    )
  }

  resetPassword({ phoneNumber, newPassword, ...proof }: PasswordReset) {
    return this.run('resetPassword', () =>
      this.remote.resetPassword({
        ...proof,
        mobile: phoneNumber.fullNumber,
        newPassword: newPassword.value,
      }),
    )
  }

  private run<T>(operation: string, action: () => Promise<T>) {
    return this.guard.runAsync(action, { context: `PasswordRecoveryRepository.${operation}` })
  }
}
