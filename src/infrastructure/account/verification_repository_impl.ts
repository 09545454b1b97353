import type { Guard } from '@/core/errors/guard'
import type { PhoneNumber } from '@/domain/account/phone_number'
import { type SentCode, VerificationRepository } from '@/domain/account/verification_repository'
import type { VerificationRemoteDataSource } from './verification_remote_data_source'

export class VerificationRepositoryImpl extends VerificationRepository {
  constructor(
    private readonly remote: VerificationRemoteDataSource,
    private readonly guard: Guard,
  ) {
    super()
  }

  requestVerificationCode({ fullNumber }: PhoneNumber) {
    return this.run('requestVerificationCode', () => this.remote.requestVerificationCode(fullNumber))
  }

  verifyCode({ phoneNumber, code, otpToken }: SentCode) {
    return this.run('verifyCode', () =>
      this.remote.verifyCode({ mobile: phoneNumber.fullNumber, code, otpToken }),
    )
  }

  verifyTwoFactorAuth(twoFactorAuthToken: string, password: string) {
    return this.run('verifyTwoFactorAuth', () =>
      this.remote.verifyTwoFactorAuth(twoFactorAuthToken, password),
    )
  }

  enable2FA(newPassword: string, email: string) {
    return this.run('enable2FA', () => this.remote.enable2FA(newPassword, email))
  }

  disable2FA(currentPassword: string) {
    return this.run('disable2FA', () => this.remote.disable2FA(currentPassword))
  }

  private run<T>(operation: string, action: () => Promise<T>) {
    return this.guard.runAsync(action, { context: `VerificationRepository.${operation}` })
  }
}
