import type { AccountSafeguards } from '@/application/account/account_safeguards'
import type { AuthenticateUserUseCase } from '@/application/account/authenticate_user_use_case'
import { TypedPassword } from '@/application/account/typed_password'
import type { SecureTimeService } from '@/application/device/secure_time_service'
import type { Failure } from '@/core/errors/failure'
import { valueOr } from '@/core/errors/result'
import type { KeptStep } from '@/domain/account/kept_step'
import type { PasswordRecoveryStep } from '@/domain/account/password_recovery_step'
import type { PhoneNumber } from '@/domain/account/phone_number'
import type { RequestedCode } from '@/domain/account/requested_code'
import type { VerificationRepository } from '@/domain/account/verification_repository'
import type { VerificationResult } from '@/domain/account/verification_result'
import type { GeographyRepository } from '@/domain/profile/geography_repository'
import { Cubit } from '@/platform/state_holders/cubit'
import { errorNotice, type Notice, successNotice } from '@/presentation/shared/notices/notice'
import { codeExpiry, codeNotice, isCodeSpent } from './code_expiry'
import { initialVerificationState, type VerificationState } from './verification_state'

export interface VerificationServices {
  geography: Pick<GeographyRepository, 'getCountries'>
  verification: Pick<VerificationRepository, 'requestVerificationCode' | 'verifyCode' | 'verifyTwoFactorAuth'>
  safeguards: Pick<AccountSafeguards, 'remember2FA'>
  authenticate: Pick<AuthenticateUserUseCase, 'call'>
  requestedCode: KeptStep<RequestedCode>
  passwordRecovery: Pick<KeptStep<PasswordRecoveryStep>, 'find'>
  time: Pick<SecureTimeService, 'now'>
}

const noCode = { verificationResult: null, otpExpiresAt: null }

/** Signs users up and in, from the phone number to the account. All pages of the sign-in share one instance. */
export class VerificationCubit extends Cubit<VerificationState, Notice> {
  private password = new TypedPassword()

  constructor(private readonly services: VerificationServices) {
    super(initialVerificationState)
  }

  async loadCountries(): Promise<void> {
    if (this.state.countries.length > 0 || this.state.isLoadingCountries) return
    this.patch({ isLoadingCountries: true })
    const countries = await this.services.geography.getCountries()
    // If the list could not be loaded, the page offers the one country that it knows. So the user needs no message.
    this.patch({ isLoadingCountries: false, ...(countries.ok && { countries: countries.value }) })
  }

  /**
   * Continues with a code that was requested before a reload. If the user was recovering their password instead,
   * returns their phone number.
   */
  async resume(): Promise<PhoneNumber | null> {
    const wanted = this.begin('step')
    const { requestedCode, passwordRecovery } = this.services
    const [requested, recovery] = await Promise.all([requestedCode.find(), passwordRecovery.find()])
    if (!wanted()) return null
    if (requested.ok && requested.value) {
      this.patch({ status: 'codeRequested', ...requested.value })
      return null
    }
    return valueOr(recovery, null)?.phoneNumber ?? null
  }

  /** Requests the first code, or another one. */
  async requestCode(phoneNumber: PhoneNumber): Promise<void> {
    const wanted = this.begin('step')
    const withoutCode = { phoneNumber, ...noCode }
    if (!phoneNumber.isValid) return this.fail({ messageKey: 'errors.invalid_phone_number' }, withoutCode)
    this.patch({ status: 'requestingCode', phoneNumber })
    const token = await this.services.verification.requestVerificationCode(phoneNumber)
    if (!wanted()) return
    if (!token.ok) return this.fail(token.failure, withoutCode)
    const requested = { phoneNumber, otpToken: token.value, otpExpiresAt: codeExpiry(this.services.time) }
    // Saved before the page says that a message was sent, because the user then leaves the page to read it.
    await this.services.requestedCode.save(requested)
    if (!wanted()) return
    this.patch({ status: 'codeRequested', ...requested })
    this.announce(successNotice('info.send_code_successfully'))
  }

  async verifyCode(phoneNumber: PhoneNumber, code: string): Promise<void> {
    const wanted = this.begin('step')
    const otpToken = this.state.otpToken ?? ''
    this.patch({ status: 'verifyingCode' })
    const result = await this.services.verification.verifyCode({ phoneNumber, code, otpToken })
    if (!wanted()) return
    if (!result.ok) return this.fail(codeNotice(result.failure), isCodeSpent(result.failure) ? noCode : {})
    void this.services.requestedCode.delete()
    if (result.value.isTwoFactorAuthentication) {
      // The account or its password may be another one than before, so what was refused then may be right now.
      this.password = new TypedPassword()
      this.patch({ status: 'requiresTwoFactor', verificationResult: result.value })
    } else {
      // The code alone was enough, so the account has no two-step verification.
      void this.services.safeguards.remember2FA(result.value.userId, false)
      await this.authenticate(result.value, wanted)
    }
  }

  async verifyTwoFactorAuth(twoFactorAuthToken: string, typed: string): Promise<void> {
    const wanted = this.begin('step')
    this.patch({ status: 'verifyingCode' })
    const result = await this.password.send(typed, (password) =>
      this.services.verification.verifyTwoFactorAuth(twoFactorAuthToken, password),
    )
    if (!wanted()) return
    if (!result.ok) return this.fail(codeNotice(result.failure), isCodeSpent(result.failure) ? noCode : {})
    // This is only a copy of what the service knows, so the sign-in continues even if it cannot be stored.
    await this.services.safeguards.remember2FA(result.value.userId, true)
    if (wanted()) await this.authenticate(result.value, wanted)
  }

  /** Goes back to the first step, which asks for the phone number. */
  reset(): void {
    this.begin('step')
    this.emit(initialVerificationState)
    void this.services.requestedCode.delete()
  }

  private async authenticate(result: VerificationResult, wanted: () => boolean): Promise<void> {
    const signedIn = await this.services.authenticate.call(result)
    if (signedIn.ok) {
      // Discards any newer request, because the account is on screen now and the sign-in pages have to close.
      this.begin('step')
      this.patch({ status: 'authenticated', verificationResult: result })
    } else if (wanted()) {
      // The account could not be signed in here, for example because the device is full. The code is used up, so a new
      // one can be requested at once.
      this.fail(signedIn.failure, noCode)
    }
  }

  private fail(failure: Pick<Failure, 'messageKey'>, changes: Partial<VerificationState> = {}): void {
    this.patch({ ...changes, status: 'initial' })
    this.announce(errorNotice(failure))
  }
}
