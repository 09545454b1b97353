import type { ConfirmPhoneChangeNewMobileUseCase } from '@/application/account/confirm_phone_change_new_mobile_use_case'
import { TypedPassword } from '@/application/account/typed_password'
import type { SecureTimeService } from '@/application/device/secure_time_service'
import { askToRepeat, type Failure, UnansweredFailure } from '@/core/errors/failure'
import type { AccountRepository } from '@/domain/account/account_repository'
import type { KeptStep } from '@/domain/account/kept_step'
import type { PhoneChangeStep } from '@/domain/account/phone_change_step'
import type { PhoneNumber } from '@/domain/account/phone_number'
import { Cubit } from '@/platform/state_holders/cubit'
import { errorNotice, type Notice, successNotice } from '@/presentation/shared/notices/notice'
import { codeNotice, longestCodeExpiry } from '../verification/code_expiry'
import { type ChangePhoneState, initialChangePhoneState } from './change_phone_state'

/** Changes the phone number of an account. The user confirms the current number with a code, then the new one. */
export class ChangePhoneCubit extends Cubit<ChangePhoneState, Notice> {
  private readonly password = new TypedPassword()

  constructor(
    private readonly accountId: string,
    /** Sends its requests on behalf of `accountId`. */
    private readonly account: Pick<
      AccountRepository,
      'requestPhoneChange' | 'confirmPhoneChangeCurrentMobile'
    >,
    private readonly confirmNew: Pick<ConfirmPhoneChangeNewMobileUseCase, 'call'>,
    private readonly step: KeptStep<PhoneChangeStep>,
    private readonly time: Pick<SecureTimeService, 'now'>,
  ) {
    super(initialChangePhoneState)
    // The user cannot continue the change after leaving the page, so its stored step is deleted.
    this.own(() => void step.delete())
  }

  /** Continues after a reload, because phones may unload the page while the user reads the message with the code. */
  async resume(): Promise<void> {
    const wanted = this.begin('step')
    const kept = await this.step.find()
    if (!wanted() || !kept.ok || !kept.value) return
    const { otpExpiresAt: _, ...step } = kept.value
    const status = step.newMobileOtpToken === null ? 'currentCodeRequested' : 'newCodeRequested'
    this.patch({ ...step, status })
  }

  async request(newPhoneNumber: PhoneNumber): Promise<void> {
    const wanted = this.begin('step')
    if (!newPhoneNumber.isValid) return this.fail({ messageKey: 'errors.invalid_phone_number' })
    this.patch({
      status: 'requestingCurrentCode',
      newPhoneNumber,
      newMobileOtpToken: null,
    })
    const challenge = await this.account.requestPhoneChange(newPhoneNumber)
    if (!wanted()) return
    if (!challenge.ok) return this.fail(challenge.failure)
    const { otpToken: currentMobileOtpToken, ...change } = challenge.value
    const begun = { newPhoneNumber, ...change, currentMobileOtpToken, newMobileOtpToken: null }
    await this.keep(begun)
    if (!wanted()) return
    this.patch({ status: 'currentCodeRequested', ...begun })
    this.announce(successNotice('info.send_code_successfully'))
  }

  async confirmCurrentMobile(code: string, typedPassword: string): Promise<void> {
    const wanted = this.begin('step')
    const { status: _, changeToken, currentMobileOtpToken, newPhoneNumber, ...rest } = this.state
    if (changeToken === null || currentMobileOtpToken === null || !newPhoneNumber)
      return this.fail({ messageKey: 'errors.session_timeout' })
    this.patch({ status: 'verifyingCurrentCode' })
    const proof = { changeToken, otpToken: currentMobileOtpToken, code }
    const confirmed = await this.password.send(typedPassword, (currentPassword) =>
      this.account.confirmPhoneChangeCurrentMobile(proof, currentPassword),
    )
    if (!wanted()) return
    if (!confirmed.ok) return this.fail(codeNotice(confirmed.failure))
    const newMobileOtpToken = confirmed.value ?? rest.newMobileOtpToken
    await this.keep({ ...rest, changeToken, currentMobileOtpToken, newPhoneNumber, newMobileOtpToken })
    if (!wanted()) return
    this.patch({ status: 'newCodeRequested', newMobileOtpToken })
    this.announce(successNotice('info.send_code_successfully'))
  }

  async confirmNewMobile(code: string): Promise<void> {
    const wanted = this.begin('step')
    const { changeToken, newMobileOtpToken: otpToken, newPhoneNumber: newNumber } = this.state
    if (changeToken === null || otpToken === null || !newNumber)
      return this.fail({ messageKey: 'errors.session_timeout' })
    this.patch({ status: 'verifyingNewCode' })
    const proof = { changeToken, otpToken, code, newNumber }
    const changed = await this.confirmNew.call(this.accountId, proof)
    if (!wanted()) return
    if (!changed.ok && changed.failure instanceof UnansweredFailure) {
      // The user can enter the same code again. The next request first asks the service whether the number has changed
      // already.
      this.patch({ status: 'newCodeRequested' })
      return this.announce(errorNotice(askToRepeat(changed.failure)))
    }
    if (!changed.ok) return this.fail(changed.failure)
    void this.step.delete()
    this.patch({ status: 'success' })
    this.announce(successNotice('label.phone_changed_successfully'))
  }

  /**
   * Stores how far the change has come. Has to finish before the page asks for the code, because the user then leaves
   * the page to read the message.
   */
  private keep(step: Omit<PhoneChangeStep, 'otpExpiresAt'>): Promise<unknown> {
    return this.step.save({ ...step, otpExpiresAt: longestCodeExpiry(this.time) })
  }

  private fail(failure: Pick<Failure, 'messageKey'>): void {
    void this.step.delete()
    this.patch({ status: 'initial' })
    this.announce(errorNotice(failure))
  }
}
