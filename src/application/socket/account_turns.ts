import { AccountContext } from '@/core/context/account_context'
import { AsyncMutex } from '@/platform/promises/async_mutex'

/**
 * Applies what the chat service sends to an account in the order of its arrival: an edit that follows a page of
 * messages must find its message stored. The work may wait for the database, but for nothing slower.
 */
export class AccountTurns {
  private readonly accounts = new Map<string, AsyncMutex>()

  /** Runs the work after all earlier work of the account. Must be called in the account's context. */
  take<T>(work: () => Promise<T>): Promise<T> {
    const accountId = AccountContext.currentId
    const turns = this.accounts.get(accountId) ?? new AsyncMutex()
    this.accounts.set(accountId, turns)
    return turns.synchronized(work)
  }
}
