import type { AuthStateManager } from '@/application/account/auth_state_manager'
import { AccountContext } from '@/core/context/account_context'
import type { Guard } from '@/core/errors/guard'
import { flatResult, type Result } from '@/core/errors/result'
import { whileCurrent } from '@/platform/promises/while_current'

/** Awaits a promise for the work, and ends the work if it is no longer wanted: see `whileCurrent`. */
export type Still = ReturnType<typeof whileCurrent>

interface OnScreen {
  /** The name for error reports, such as "PaymentUseCase.pay". */
  context: string
  /** Returns whether the page that needs the result is still open. Called after each wait. */
  isWanted?: () => boolean
}

/**
 * Runs work that must not go on once the user has switched to another account, such as a payment. It runs in the
 * context of its account, and fails without a report at the first wait that ends after the switch.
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
