import type { DeleteAccountUseCase } from '@/application/account/delete_account_use_case'
import type { AccountRepository } from '@/domain/account/account_repository'
import { Bloc } from '@/platform/bloc/bloc'
import { errorNotice, type Notice, successNotice } from '@/presentation/shared/notices/notice'
import {
  type DeleteAccountEvent,
  DeleteAccountOtpRequested,
  DeleteAccountRequested,
} from './delete_account_event'
import type { DeleteAccountState } from './delete_account_state'

/** Ends one account for good, which a code proves to be its owner's wish. */
export class DeleteAccountBloc extends Bloc<DeleteAccountEvent, DeleteAccountState, Notice> {
  constructor(
    private readonly accountId: string,
    /** On behalf of the account. */
    private readonly account: Pick<AccountRepository, 'requestDeleteAccountOtp'>,
    private readonly deleteAccount: Pick<DeleteAccountUseCase, 'call'>,
  ) {
    super({ status: 'initial', otpToken: null })
    this.on(DeleteAccountOtpRequested, () => this.requestOtp(), { flow: 'droppable' })
    this.on(DeleteAccountRequested, (event) => this.delete(event), { flow: 'droppable' })
  }

  private async requestOtp(): Promise<void> {
    this.patch({ status: 'requestingOtp' })
    const token = await this.account.requestDeleteAccountOtp()
    this.patch(token.ok ? { status: 'initial', otpToken: token.value } : { status: 'initial' })
    this.announce(token.ok ? successNotice('info.send_code_successfully') : errorNotice(token.failure))
  }

  /** Nothing happens without a whole code and the token that it belongs to. */
  private async delete({ code }: DeleteAccountRequested): Promise<void> {
    const { otpToken } = this.state
    if (otpToken === null || code.length !== 6) return
    this.patch({ status: 'loading' })
    const deleted = await this.deleteAccount.call(this.accountId, { code, otpToken })
    this.patch({ status: deleted.ok ? 'success' : 'initial' })
    if (!deleted.ok) this.announce(errorNotice(deleted.failure))
  }
}
