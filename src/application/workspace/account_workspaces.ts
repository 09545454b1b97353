import type { Observable } from 'rxjs'
import type { Failure } from '@/core/errors/failure'
import type { UserWorkspace } from '@/domain/workspace/user_workspace'
import type { WorkspaceSelectionOrigin } from '@/domain/workspace/workspace_selection_repository'

export interface AccountWorkspacesState {
  /** Those that can be opened. */
  readonly workspaces: readonly UserWorkspace[]
  /** The one that home, drawer and training are about. */
  readonly selected: UserWorkspace | null
  /** `loading` and `failed` only while nothing is known; afterwards what is known stays. */
  readonly status: 'loading' | 'ready' | 'failed'
  /** Why the last reading brought nothing new. */
  readonly failure: Failure | null
  /** Orders of workspaces that wait for their payment or its result. */
  readonly openOrders: number
}

/**
 * What an account belongs to and which of it is open: the one place that knows. Home, drawer, requests and purchases
 * follow it, so they never disagree.
 */
export abstract class AccountWorkspaces {
  abstract current(accountId: string): AccountWorkspacesState
  /** The present state and each change. */
  abstract watch(accountId: string): Observable<AccountWorkspacesState>

  /** Asks the service if the last answer is too old. What the user chooses meanwhile stays chosen. */
  abstract refresh(
    accountId: string,
    options?: {
      /** Ask whatever is known, because something has changed. */
      force?: boolean
    },
  ): Promise<void>

  /**
   * Something was ordered. As soon as the service tells of a new or renewed workspace, that one is opened, also after
   * a new start, unless the user has chosen another one by then.
   */
  abstract ordered(accountId: string): Promise<void>

  /** The service has listed all orders, so many of which are open. */
  abstract countOpenOrders(accountId: string, openOrders: number): Promise<void>

  /** Hears of every push message. One that tells of workspaces counts once: what is known is out of date then. */
  abstract notified(accountId: string, notification: { eventType: string; eventId: string }): Promise<void>

  /** Opens one of them; false when it is not there any more or cannot be opened. */
  abstract select(accountId: string, workspaceId: string, origin?: WorkspaceSelectionOrigin): Promise<boolean>
}
