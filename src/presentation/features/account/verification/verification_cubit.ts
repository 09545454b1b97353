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

/** Signing up and in, from the number to the account. The pages on that way share one of these. */
export class VerificationCubit extends Cubit<VerificationState, Notice> {
  private readonly password = new TypedPassword()

  constructor(private readonly services: VerificationServices) {
    super(initialVerificationState)
  }

  async loadCountries(): Promise<void> {
    if (this.state.countries.length > 0 || this.state.isLoadingCountries) return
    this.patch({ isLoadingCountries: true })
    const countries = await this.services.geography.getCountries()
    // Without the list the page offers the one country that it knows; that is no reason for a message.
    this.patch({ isLoadingCountries: false, ...(countries.ok && { countries: countries.value }) })
  }

  /**
   * Goes on at a code that was sent before the application was closed. Answers the number when its user was about to get
   * a new password instead.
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

  /** For the first code and for every other one. */
  async requestCode(phoneNumber: PhoneNumber): Promise<void> {
    const wanted = this.begin('step')
    const withoutCode = { phoneNumber, ...noCode }
    if (!phoneNumber.isValid) return this.fail({ messageKey: 'errors.invalid_phone_number' }, withoutCode)
    this.patch({ status: 'requestingCode', phoneNumber })
    const token = await this.services.verification.requestVerificationCode(phoneNumber)
    if (!wanted()) return
    if (!token.ok) return this.fail(token.failure, withoutCode)
    const requested = { phoneNumber, otpToken: token.value, otpExpiresAt: codeExpiry(this.services.time) }
    // First, because the user goes to read the message as soon as the page says that there is one.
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
      this.patch({ status: 'requiresTwoFactor', verificationResult: result.value })
    } else {
      // Whoever gets in with the code alone has proved that there is no second step.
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
    // Only a copy of what the service knows: the sign-in goes on without it.
    await this.services.safeguards.remember2FA(result.value.userId, true)
    if (wanted()) await this.authenticate(result.value, wanted)
  }

  /** Back to the number. */
  reset(): void {
    this.begin('step')
    this.emit(initialVerificationState)
    void this.services.requestedCode.delete()
  }

  private async authenticate(result: VerificationResult, wanted: () => boolean): Promise<void> {
    const signedIn = await this.services.authenticate.call(result)
    if (signedIn.ok) {
      // Also when something newer has begun: the account is on screen now, and these pages have to go.
      this.begin('step')
      this.patch({ status: 'authenticated', verificationResult: result })
    } else if (wanted()) {
      // On a full device, say. The code has served: the next one can be asked for at once.
      this.fail(signedIn.failure, noCode)
    }
  }

  private fail(failure: Pick<Failure, 'messageKey'>, changes: Partial<VerificationState> = {}): void {
    this.patch({ ...changes, status: 'initial' })
    this.announce(errorNotice(failure))
  }
}
