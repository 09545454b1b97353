import type { ResetPasswordUseCase } from '@/application/account/reset_password_use_case'
import type { SecureTimeService } from '@/application/device/secure_time_service'
import { askToRepeat, type Failure } from '@/core/errors/failure'
import type { KeptStep } from '@/domain/account/kept_step'
import { NewPassword } from '@/domain/account/new_password'
import type { PasswordRecoveryRepository } from '@/domain/account/password_recovery_repository'
import type { PasswordRecoveryStep } from '@/domain/account/password_recovery_step'
import type { PhoneNumber } from '@/domain/account/phone_number'
import { Cubit } from '@/platform/state_holders/cubit'
import { errorNotice, type Notice, successNotice } from '@/presentation/shared/notices/notice'
import { codeExpiry, codeNotice, isCodeSpent, longestCodeExpiry } from '../verification/code_expiry'
import { initialPasswordRecoveryState, type PasswordRecoveryState } from './password_recovery_state'

/** Sets a new password for users who have forgotten theirs. All pages of the recovery share one instance. */
export class PasswordRecoveryCubit extends Cubit<PasswordRecoveryState, Notice> {
  /** In milliseconds since the epoch. Null if no such code was requested since the page was loaded. */
  private emailCodeAskedAt: number | null = null

  constructor(
    private readonly recovery: Pick<PasswordRecoveryRepository, 'initiateRecovery' | 'validateSmsCode'>,
    private readonly reset: Pick<ResetPasswordUseCase, 'call'>,
    private readonly step: KeptStep<PasswordRecoveryStep>,
    private readonly time: Pick<SecureTimeService, 'now'>,
  ) {
    super(initialPasswordRecoveryState)
  }

  /** Continues after a reload, because phones may unload the page while the user reads the message with the code. */
  async resume(): Promise<void> {
    const wanted = this.begin('step')
    const kept = await this.step.find()
    if (!wanted() || !kept.ok || !kept.value) return
    this.patch({
      status: kept.value.emailToken === null ? 'codeRequested' : 'smsCodeValidated',
      ...kept.value,
    })
  }

  /** Requests the first code, or another one. */
  async initiate(phoneNumber: PhoneNumber): Promise<void> {
    const wanted = this.begin('step')
    if (!phoneNumber.isValid) return this.fail({ messageKey: 'errors.invalid_phone_number' }, { phoneNumber })
    this.patch({ status: 'requestingCode', phoneNumber })
    const token = await this.recovery.initiateRecovery(phoneNumber)
    if (!wanted()) return
    if (!token.ok) return this.fail(token.failure)
    const sent = { otpToken: token.value, otpExpiresAt: codeExpiry(this.time) }
    // Saved before the page says that a message was sent, because the user then leaves the page to read it.
    await this.step.save({ phoneNumber, ...sent, emailToken: null, maskedEmail: null })
    if (!wanted()) return
    this.patch({ status: 'codeRequested', ...sent })
    this.announce(successNotice('info.send_code_successfully'))
  }

  async validateSmsCode(code: string): Promise<void> {
    const wanted = this.begin('step')
    const { phoneNumber, otpToken } = this.state
    if (!phoneNumber) return this.fail({ messageKey: 'errors.session_timeout' })
    this.patch({ status: 'validatingSmsCode' })
    const sent = { phoneNumber, otpToken: otpToken ?? '' }
    this.emailCodeAskedAt = this.time.now()
    const challenge = await this.recovery.validateSmsCode({ ...sent, code })
    if (!wanted()) return
    if (!challenge.ok) {
      const { failure } = challenge
      return this.fail(codeNotice(failure), isCodeSpent(failure) ? { otpExpiresAt: null } : {})
    }
    await this.step.save({ ...sent, ...challenge.value, otpExpiresAt: longestCodeExpiry(this.time) })
    if (!wanted()) return
    this.announce(successNotice('info.recovery_email_code_sent'))
    this.patch({ ...challenge.value, status: 'smsCodeValidated' })
  }

  /** `code` is the one from the e-mail. */
  async resetPassword(code: string, newPassword: string): Promise<void> {
    const wanted = this.begin('step')
    const { phoneNumber, emailToken } = this.state
    if (!phoneNumber || emailToken === null) return this.fail({ messageKey: 'errors.session_timeout' })
    this.patch({ status: 'resettingPassword' })
    const reset = await this.reset.call({
      phoneNumber,
      emailToken,
      code,
      newPassword: new NewPassword(newPassword),
      codeAskedAt: this.emailCodeAskedAt,
    })
    if (!wanted()) return
    if (!reset.ok) return this.fail(askToRepeat(reset.failure))
    void this.step.delete()
    this.announce(successNotice('info.password_reset_successfully'))
    this.patch({ status: 'passwordReset' })
  }

  /** Goes back to the first step, which asks for the phone number. */
  startAnew(): void {
    this.begin('step')
    this.emit(initialPasswordRecoveryState)
    void this.step.delete()
  }

  private fail(failure: Pick<Failure, 'messageKey'>, changes: Partial<PasswordRecoveryState> = {}): void {
    this.patch({ ...changes, status: 'initial' })
    this.announce(errorNotice(failure))
  }
}
