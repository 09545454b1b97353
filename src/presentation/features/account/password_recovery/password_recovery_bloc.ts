/*
 * Runs the password recovery as a chain of events: request an SMS code, exchange it for an e-mail
 * token, then set the password with the code from the e-mail. Each step reads from the state what
 * the step before it stored there. All handlers share the key 'step', so a newer event makes the
 * answer to an older one unwanted. Failures set the status back to 'initial' but keep the tokens.
 */
import type { ResetPasswordUseCase } from '@/application/account/reset_password_use_case'
import type { SecureTimeService } from '@/application/device/secure_time_service'
import type { Failure } from '@/core/errors/failure'
import { NewPassword } from '@/domain/account/new_password'
import type { PasswordRecoveryRepository } from '@/domain/account/password_recovery_repository'
import { Bloc } from '@/platform/bloc/bloc'
import { errorNotice, type Notice, successNotice } from '@/presentation/shared/notices/notice'
import { codeExpiry } from '../verification/code_expiry'
import {
  InitiatePasswordRecoveryEvent,
  type PasswordRecoveryEvent,
  ResetPasswordEvent,
  ResetPasswordRecoveryEvent,
  ValidateRecoverySmsCodeEvent,
} from './password_recovery_event'
import { initialPasswordRecoveryState, type PasswordRecoveryState } from './password_recovery_state'

/** A new password for somebody who forgot theirs. The pages on that way share one of these. */
export class PasswordRecoveryBloc extends Bloc<PasswordRecoveryEvent, PasswordRecoveryState, Notice> {
  constructor(
    private readonly recovery: Pick<PasswordRecoveryRepository, 'initiateRecovery' | 'validateSmsCode'>,
    private readonly reset: Pick<ResetPasswordUseCase, 'call'>,
    private readonly time: Pick<SecureTimeService, 'now'>,
  ) {
    super(initialPasswordRecoveryState)
    this.on(InitiatePasswordRecoveryEvent, (event) => this.initiate(event))
    this.on(ValidateRecoverySmsCodeEvent, (event) => this.validateSmsCode(event))
    this.on(ResetPasswordEvent, (event) => this.resetPassword(event))
    // Calling `begin` without using its result is enough to drop an answer that is still on its
    // way. Without it, a late token would be patched into the fresh state.
    this.on(ResetPasswordRecoveryEvent, () => {
      this.begin('step')
      this.emit(initialPasswordRecoveryState)
    })
  }

  private async initiate({ phoneNumber }: InitiatePasswordRecoveryEvent): Promise<void> {
    // Comes before the check of the number, so even an invalid number makes an earlier request
    // unwanted.
    const wanted = this.begin('step')
    if (!phoneNumber.isValid) return this.fail({ messageKey: 'errors.invalid_phone_number' }, { phoneNumber })
    this.patch({ status: 'requestingCode', phoneNumber })
    const token = await this.recovery.initiateRecovery(phoneNumber)
    if (!wanted()) return
    if (!token.ok) return this.fail(token.failure)
    // `validateSmsCode` later reads this token from the state.
    this.patch({ status: 'codeRequested', otpToken: token.value, otpExpiresAt: codeExpiry(this.time) })
    this.announce(successNotice('info.send_code_successfully'))
  }

  private async validateSmsCode({ code }: ValidateRecoverySmsCodeEvent): Promise<void> {
    const wanted = this.begin('step')
    const { phoneNumber, otpToken } = this.state
    // Without a number no code was requested in this state, so the step ends before any call.
    if (!phoneNumber) return this.fail({ messageKey: 'errors.session_timeout' })
    this.patch({ status: 'validatingSmsCode' })
    const challenge = await this.recovery.validateSmsCode({
      phoneNumber,
      code,
      otpToken: otpToken ?? '',
    })
    if (!wanted()) return
    if (!challenge.ok) return this.fail(challenge.failure)
    this.announce(successNotice('info.recovery_email_code_sent'))
    // The spread brings in the `emailToken` that `resetPassword` requires.
    this.patch({ ...challenge.value, status: 'smsCodeValidated' })
  }

  private async resetPassword({ code, newPassword }: ResetPasswordEvent): Promise<void> {
    const wanted = this.begin('step')
    const { phoneNumber, emailToken } = this.state
    // Only null counts as a missing token here; an empty string would pass.
    if (!phoneNumber || emailToken === null) return this.fail({ messageKey: 'errors.session_timeout' })
    this.patch({ status: 'resettingPassword' })
    const reset = await this.reset.call({
      phoneNumber,
      emailToken,
      code,
      newPassword: new NewPassword(newPassword),
    })
    if (!wanted()) return
    if (!reset.ok) return this.fail(reset.failure)
    this.announce(successNotice('info.password_reset_successfully'))
    this.patch({ status: 'passwordReset' })
  }

  /**
   * `status` comes after the spread, so `changes` cannot override it. Number and tokens stay in
   * the state, which lets the user try another code without requesting a new one.
   */
  private fail(failure: Pick<Failure, 'messageKey'>, changes: Partial<PasswordRecoveryState> = {}): void {
    this.patch({ ...changes, status: 'initial' })
    this.announce(errorNotice(failure))
  }
}
