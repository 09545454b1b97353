import type { Observable } from 'rxjs'
import type { Failure } from '@/core/errors/failure'
import type { UserWorkspace } from '@/domain/workspace/user_workspace'
import type { WorkspaceSelectionOrigin } from '@/domain/workspace/workspace_selection_repository'

export interface AccountWorkspacesState {
  /** The workspaces that can be opened. */
  readonly workspaces: readonly UserWorkspace[]
  /** The workspace that home, drawer and training show. */
  readonly selected: UserWorkspace | null
  /** `loading` and `failed` occur only before any workspaces are known. After that, it stays `ready`. */
  readonly status: 'loading' | 'ready' | 'failed'
  /** Why the last request has failed; null if it has not. */
  readonly failure: Failure | null
  /** Orders of workspaces that wait for their payment or its result. */
  readonly openOrders: number
}

/**
 * Knows the workspaces of each account, and which one is selected. Home, drawer, requests and purchases all use this
 * service, so they never disagree.
 */
export abstract class AccountWorkspaces {
  abstract current(accountId: string): AccountWorkspacesState
  /** Emits the present state and each change. */
  abstract watch(accountId: string): Observable<AccountWorkspacesState>

  /** Asks the service if its last answer is too old. A workspace that the user selects meanwhile stays selected. */
  abstract refresh(
    accountId: string,
    options?: {
      /** Asks even if the last answer is recent, for example because something has changed. */
      force?: boolean
    },
  ): Promise<void>

  /**
   * Called after an order. As soon as the service returns a new or renewed workspace, it is selected, even after a
   * restart, unless the user has selected another one by then.
   */
  abstract ordered(accountId: string): Promise<void>

  /** Called when the service has returned all orders, with the number of open ones. */
  abstract countOpenOrders(accountId: string, openOrders: number): Promise<void>

  /** Called for every notification. If it is new and about workspaces, marks the known workspaces as outdated. */
  abstract notified(accountId: string, notification: { eventType: string; eventId: string }): Promise<void>

  /** Selects a workspace. Returns false if it no longer exists or cannot be opened. */
  abstract select(accountId: string, workspaceId: string, origin?: WorkspaceSelectionOrigin): Promise<boolean>
}
