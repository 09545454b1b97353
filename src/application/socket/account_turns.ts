import { AccountContext } from '@/core/context/account_context'
import { AsyncMutex } from '@/platform/promises/async_mutex'

/**
 * What the chat service tells an account is applied in the order in which it came: an edit that follows a page of
 * messages must find its message stored. Work waits here for the database, and for nothing slower.
 */
export class AccountTurns {
  private readonly accounts = new Map<string, AsyncMutex>()

  /** In the account's context, after all that was handed in before. */
  take<T>(work: () => Promise<T>): Promise<T> {
    const accountId = AccountContext.currentId
    const turns = this.accounts.get(accountId) ?? new AsyncMutex()
    this.accounts.set(accountId, turns)
    return turns.synchronized(work)
  }
}
