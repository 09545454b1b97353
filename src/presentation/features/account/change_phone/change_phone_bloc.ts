import type { ConfirmPhoneChangeCurrentMobileUseCase } from '@/application/use_cases/account/confirm_phone_change_current_mobile_use_case'
import type { ConfirmPhoneChangeNewMobileUseCase } from '@/application/use_cases/account/confirm_phone_change_new_mobile_use_case'
import type { RequestPhoneChangeUseCase } from '@/application/use_cases/account/request_phone_change_use_case'
import { Bloc } from '@/platform/bloc/bloc'
import {
  ChangePhoneCurrentCodeSubmitted,
  type ChangePhoneEvent,
  ChangePhoneNewCodeSubmitted,
  ChangePhoneRequested,
} from './change_phone_event'
import { type ChangePhoneState, initialChangePhoneState } from './change_phone_state'

export interface ChangePhoneUseCases {
  request: Pick<RequestPhoneChangeUseCase, 'call'>
  confirmCurrentMobile: Pick<ConfirmPhoneChangeCurrentMobileUseCase, 'call'>
  confirmNewMobile: Pick<ConfirmPhoneChangeNewMobileUseCase, 'call'>
}

/** Moves one account to another number: a code proves the present number, then one the new number. */
export class ChangePhoneBloc extends Bloc<ChangePhoneEvent, ChangePhoneState> {
  constructor(
    private readonly accountId: string,
    private readonly useCases: ChangePhoneUseCases,
  ) {
    super(initialChangePhoneState)
    this.on(ChangePhoneRequested, (event) => this.request(event))
    this.on(ChangePhoneCurrentCodeSubmitted, (event) => this.confirmCurrentMobile(event))
    this.on(ChangePhoneNewCodeSubmitted, (event) => this.confirmNewMobile(event))
  }

  private async request({ newPhoneNumber }: ChangePhoneRequested): Promise<void> {
    const wanted = this.begin('step')
    if (!newPhoneNumber.isValid) return this.fail('errors.invalid_phone_number')
    this.patch({
      status: 'requestingCurrentCode',
      errorMessage: null,
      newPhoneNumber,
      newMobileOtpToken: null,
    })
    const challenge = await this.useCases.request.call(this.accountId, newPhoneNumber)
    if (!wanted()) return
    if (!challenge.ok) return this.fail(challenge.failure.messageKey)
    const { changeToken, otpToken, requiresCurrentPassword } = challenge.value
    this.patch({
      status: 'currentCodeRequested',
      changeToken,
      currentMobileOtpToken: otpToken,
      requiresCurrentPassword,
    })
  }

  private async confirmCurrentMobile({ code, currentPassword }: ChangePhoneCurrentCodeSubmitted) {
    const wanted = this.begin('step')
    const { changeToken, currentMobileOtpToken: otpToken, newMobileOtpToken } = this.state
    if (changeToken === null || otpToken === null) return this.fail('errors.session_timeout')
    this.patch({ status: 'verifyingCurrentCode', errorMessage: null })
    const proof = { changeToken, otpToken, code, currentPassword }
    const confirmed = await this.useCases.confirmCurrentMobile.call(this.accountId, proof)
    if (!wanted()) return
    if (!confirmed.ok) return this.fail(confirmed.failure.messageKey)
    this.patch({ status: 'newCodeRequested', newMobileOtpToken: confirmed.value ?? newMobileOtpToken })
  }

  private async confirmNewMobile({ code }: ChangePhoneNewCodeSubmitted): Promise<void> {
    const wanted = this.begin('step')
    const { changeToken, newMobileOtpToken: otpToken, newPhoneNumber: newNumber } = this.state
    if (changeToken === null || otpToken === null || !newNumber) return this.fail('errors.session_timeout')
    this.patch({ status: 'verifyingNewCode', errorMessage: null })
    const proof = { changeToken, otpToken, code, newNumber }
    const changed = await this.useCases.confirmNewMobile.call(this.accountId, proof)
    if (!wanted()) return
    if (changed.ok) this.patch({ status: 'success' })
    else this.fail(changed.failure.messageKey)
  }

  /** Passes through another state, so that the same error a second time is news again. */
  private fail(errorMessage: string): void {
    this.patch({ status: 'initial', errorMessage: null })
    this.patch({ status: 'failure', errorMessage })
  }
}
