import type { InitiatePasswordRecoveryUseCase } from '@/application/use_cases/password_recovery/initiate_password_recovery_use_case'
import type { ResetPasswordUseCase } from '@/application/use_cases/password_recovery/reset_password_use_case'
import type { ValidateRecoverySmsCodeUseCase } from '@/application/use_cases/password_recovery/validate_recovery_sms_code_use_case'
import { NewPassword } from '@/domain/entities/password_recovery/new_password'
import { Bloc } from '@/platform/bloc/bloc'
import { codeExpiry } from '../verification/code_expiry'
import {
  InitiatePasswordRecoveryEvent,
  type PasswordRecoveryEvent,
  ResetPasswordEvent,
  ResetPasswordRecoveryEvent,
  ValidateRecoverySmsCodeEvent,
} from './password_recovery_event'
import { initialPasswordRecoveryState, type PasswordRecoveryState } from './password_recovery_state'

export interface PasswordRecoveryUseCases {
  initiate: Pick<InitiatePasswordRecoveryUseCase, 'call'>
  validateSmsCode: Pick<ValidateRecoverySmsCodeUseCase, 'call'>
  resetPassword: Pick<ResetPasswordUseCase, 'call'>
}

const noMessages = { errorMessage: null, successMessage: null }

/** A new password for somebody who forgot theirs. The pages on that way share one of these. */
export class PasswordRecoveryBloc extends Bloc<PasswordRecoveryEvent, PasswordRecoveryState> {
  constructor(private readonly useCases: PasswordRecoveryUseCases) {
    super(initialPasswordRecoveryState)
    this.on(InitiatePasswordRecoveryEvent, (event) => this.initiate(event))
    this.on(ValidateRecoverySmsCodeEvent, (event) => this.validateSmsCode(event))
    this.on(ResetPasswordEvent, (event) => this.resetPassword(event))
    this.on(ResetPasswordRecoveryEvent, () => {
      this.begin('step')
      this.emit(initialPasswordRecoveryState)
    })
  }

  private async initiate({ phoneNumber }: InitiatePasswordRecoveryEvent): Promise<void> {
    const wanted = this.begin('step')
    if (!phoneNumber.isValid) return this.fail('errors.invalid_phone_number', { phoneNumber })
    this.patch({ ...noMessages, status: 'requestingCode', phoneNumber })
    const token = await this.useCases.initiate.call(phoneNumber)
    if (!wanted()) return
    if (!token.ok) return this.fail(token.failure.messageKey)
    this.patch({
      status: 'codeRequested',
      otpToken: token.value,
      otpExpiresAt: codeExpiry(),
      successMessage: 'info.send_code_successfully',
    })
  }

  private async validateSmsCode({ code }: ValidateRecoverySmsCodeEvent): Promise<void> {
    const wanted = this.begin('step')
    const { phoneNumber, otpToken } = this.state
    if (!phoneNumber) return this.fail('errors.session_timeout')
    this.patch({ ...noMessages, status: 'validatingSmsCode' })
    const challenge = await this.useCases.validateSmsCode.call({
      phoneNumber,
      code,
      otpToken: otpToken ?? '',
    })
    if (!wanted()) return
    if (!challenge.ok) return this.fail(challenge.failure.messageKey)
    this.patch({
      ...challenge.value,
      status: 'smsCodeValidated',
      successMessage: 'info.recovery_email_code_sent',
    })
  }

  private async resetPassword({ code, newPassword }: ResetPasswordEvent): Promise<void> {
    const wanted = this.begin('step')
    const { phoneNumber, emailToken } = this.state
    if (!phoneNumber || emailToken === null) return this.fail('errors.session_timeout')
    this.patch({ ...noMessages, status: 'resettingPassword' })
    const reset = await this.useCases.resetPassword.call({
      phoneNumber,
      emailToken,
      code,
      newPassword: new NewPassword(newPassword),
    })
    if (!wanted()) return
    if (!reset.ok) return this.fail(reset.failure.messageKey)
    this.patch({ status: 'passwordReset', successMessage: 'info.password_reset_successfully' })
  }

  /** Passes through another state, so that the same error a second time is news again. */
  private fail(errorMessage: string, changes: Partial<PasswordRecoveryState> = {}): void {
    this.patch({ ...noMessages, status: 'initial' })
    this.patch({ ...changes, status: 'error', errorMessage })
  }
}
