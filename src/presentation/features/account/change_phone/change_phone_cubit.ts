import type { ConfirmPhoneChangeNewMobileUseCase } from '@/application/account/confirm_phone_change_new_mobile_use_case'
import type { Failure } from '@/core/errors/failure'
import type { AccountRepository } from '@/domain/account/account_repository'
import type { PhoneNumber } from '@/domain/account/phone_number'
import { Cubit } from '@/platform/state_holders/cubit'
import { errorNotice, type Notice, successNotice } from '@/presentation/shared/notices/notice'
import { type ChangePhoneState, initialChangePhoneState } from './change_phone_state'

/** Moves one account to another number: a code proves the present number, then one the new number. */
export class ChangePhoneCubit extends Cubit<ChangePhoneState, Notice> {
  constructor(
    private readonly accountId: string,
    /** On behalf of the account. */
    private readonly account: Pick<
      AccountRepository,
      'requestPhoneChange' | 'confirmPhoneChangeCurrentMobile'
    >,
    private readonly confirmNew: Pick<ConfirmPhoneChangeNewMobileUseCase, 'call'>,
  ) {
    super(initialChangePhoneState)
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
    const { changeToken, otpToken, requiresCurrentPassword } = challenge.value
    this.patch({
      status: 'currentCodeRequested',
      changeToken,
      currentMobileOtpToken: otpToken,
      requiresCurrentPassword,
    })
    this.announce(successNotice('info.send_code_successfully'))
  }

  async confirmCurrentMobile(code: string, currentPassword: string | null): Promise<void> {
    const wanted = this.begin('step')
    const { changeToken, currentMobileOtpToken: otpToken, newMobileOtpToken } = this.state
    if (changeToken === null || otpToken === null) return this.fail({ messageKey: 'errors.session_timeout' })
    this.patch({ status: 'verifyingCurrentCode' })
    const proof = { changeToken, otpToken, code }
    const confirmed = await this.account.confirmPhoneChangeCurrentMobile(proof, currentPassword)
    if (!wanted()) return
    if (!confirmed.ok) return this.fail(confirmed.failure)
    this.patch({ status: 'newCodeRequested', newMobileOtpToken: confirmed.value ?? newMobileOtpToken })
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
    if (!changed.ok) return this.fail(changed.failure)
    this.patch({ status: 'success' })
    this.announce(successNotice('label.phone_changed_successfully'))
  }

  private fail(failure: Pick<Failure, 'messageKey'>): void {
    this.patch({ status: 'initial' })
    this.announce(errorNotice(failure))
  }
}
