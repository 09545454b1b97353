import type { DeleteAccountUseCase } from '@/application/account/delete_account_use_case'
import { askToRepeat } from '@/core/errors/failure'
import type { AccountRepository } from '@/domain/account/account_repository'
import { Cubit } from '@/platform/state_holders/cubit'
import { errorNotice, type Notice, successNotice } from '@/presentation/shared/notices/notice'
import type { DeleteAccountState } from './delete_account_state'

/** Deletes an account permanently. The user has to confirm this with a one-time code. */
export class DeleteAccountCubit extends Cubit<DeleteAccountState, Notice> {
  constructor(
    private readonly accountId: string,
    /** Sends its requests on behalf of `accountId`. */
    private readonly account: Pick<AccountRepository, 'requestDeleteAccountOtp'>,
    private readonly deleteAccount: Pick<DeleteAccountUseCase, 'call'>,
  ) {
    super({ status: 'initial', otpToken: null })
  }

  readonly requestOtp = (): Promise<void> =>
    this.once('otp', async () => {
      this.patch({ status: 'requestingOtp' })
      const token = await this.account.requestDeleteAccountOtp()
      this.patch(token.ok ? { status: 'initial', otpToken: token.value } : { status: 'initial' })
      this.announce(token.ok ? successNotice('info.send_code_successfully') : errorNotice(token.failure))
    })

  /** Does nothing if the code is incomplete, or if no request for one has succeeded. */
  readonly delete = (code: string): Promise<void> =>
    this.once('delete', async () => {
      const { otpToken } = this.state
      if (otpToken === null || code.length !== 6) return
      this.patch({ status: 'loading' })
      const deleted = await this.deleteAccount.call(this.accountId, { code, otpToken })
      this.patch({ status: deleted.ok ? 'success' : 'initial' })
      if (!deleted.ok) this.announce(errorNotice(askToRepeat(deleted.failure)))
    })
}
