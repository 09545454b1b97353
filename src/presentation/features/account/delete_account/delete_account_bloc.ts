import type { DeleteAccountUseCase } from '@/application/use_cases/account/delete_account_use_case'
import type { RequestDeleteAccountOtpUseCase } from '@/application/use_cases/account/request_delete_account_otp_use_case'
import { Bloc } from '@/platform/bloc/bloc'
import {
  type DeleteAccountEvent,
  DeleteAccountOtpRequested,
  DeleteAccountRequested,
} from './delete_account_event'
import type { DeleteAccountState } from './delete_account_state'

export interface DeleteAccountUseCases {
  requestOtp: Pick<RequestDeleteAccountOtpUseCase, 'call'>
  delete: Pick<DeleteAccountUseCase, 'call'>
}

/** Ends one account for good, which a code proves to be its owner's wish. */
export class DeleteAccountBloc extends Bloc<DeleteAccountEvent, DeleteAccountState> {
  constructor(
    private readonly accountId: string,
    private readonly useCases: DeleteAccountUseCases,
  ) {
    super({ status: 'initial', errorMessage: null, otpToken: null })
    this.on(DeleteAccountOtpRequested, () => this.requestOtp(), { flow: 'droppable' })
    this.on(DeleteAccountRequested, (event) => this.delete(event), { flow: 'droppable' })
  }

  private async requestOtp(): Promise<void> {
    this.patch({ status: 'requestingOtp', errorMessage: null })
    const token = await this.useCases.requestOtp.call(this.accountId)
    if (token.ok) this.patch({ status: 'otpRequested', otpToken: token.value })
    else this.patch({ status: 'failure', errorMessage: token.failure.messageKey })
  }

  /** Nothing happens without a whole code and the token that it belongs to. */
  private async delete({ code }: DeleteAccountRequested): Promise<void> {
    const { otpToken } = this.state
    if (otpToken === null || code.length !== 6) return
    this.patch({ status: 'loading', errorMessage: null })
    const deleted = await this.useCases.delete.call(this.accountId, { code, otpToken })
    if (deleted.ok) this.patch({ status: 'success' })
    else this.patch({ status: 'failure', errorMessage: deleted.failure.messageKey })
  }
}
