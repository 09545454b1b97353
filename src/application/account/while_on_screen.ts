import type { AuthStateManager } from '@/application/account/auth_state_manager'
import { AccountContext } from '@/core/context/account_context'
import type { Guard } from '@/core/errors/guard'
import { flatResult, type Result } from '@/core/errors/result'
import { whileCurrent } from '@/platform/promises/while_current'

/** Put around each wait of such work, it ends the work when nobody wants it any more; see `whileCurrent`. */
export type Still = ReturnType<typeof whileCurrent>

interface OnScreen {
  /** For reports: "PaymentUseCase.pay". */
  context: string
  /** Whether the page that wants it is still there; asked after each wait. */
  isWanted?: () => boolean
}

/**
 * For work that must not go on once its account has left the screen, such as moving money: it runs on behalf of the
 * account, and fails quietly at the first wait after which another one is there.
 */
export class WhileOnScreen {
  constructor(
    private readonly accounts: Pick<AuthStateManager, 'currentUserId'>,
    private readonly guard: Guard,
  ) {}

  async run<T>(
    accountId: string,
    { context, isWanted = () => true }: OnScreen,
    work: (still: Still, isCurrent: () => boolean) => Promise<Result<T>>,
  ): Promise<Result<T>> {
    const isCurrent = () => this.accounts.currentUserId === accountId && isWanted()
    const still = whileCurrent(isCurrent)
    const action = async () => {
      await still(undefined)
      return work(still, isCurrent)
    }
    return flatResult(await AccountContext.run(accountId, () => this.guard.runAsync(action, { context })))
  }
}
