import type { Observable } from 'rxjs'
import type { UserWorkspace, WorkspaceRoleType } from './user_workspace'
import type { WorkspaceReadCache, WorkspaceReadKind } from './workspace_read_cache'

/** What has caused the selection. */
export type WorkspaceSelectionOrigin = 'user' | 'automatic' | 'notification'

export interface WorkspaceSelectionChange {
  accountId: string
  origin: WorkspaceSelectionOrigin
  /** `requested`: the user has made a choice that is not stored yet. `committed`: the choice is stored. */
  phase: 'requested' | 'committed'
}

/** Stores which workspace each account has selected on this device, and the workspaces that the service last sent. */
export abstract class WorkspaceSelectionRepository {
  /** Emits `requested` synchronously, and `committed` before the promise of the call resolves. */
  abstract readonly selectionChanges: Observable<WorkspaceSelectionChange>

  /** The workspace that was selected last, in any role or in the given one. */
  abstract getSelectedWorkspaceId(accountId: string, role?: WorkspaceRoleType): string | null
  /**
   * Selections are stored in the order of the calls. A selection is skipped if its `isCurrent` returns false by then.
   */
  abstract selectWorkspace(
    accountId: string,
    workspace: UserWorkspace,
    selection: { isCurrent: () => boolean; origin: WorkspaceSelectionOrigin },
  ): Promise<void>
  abstract clearSelectedWorkspaceId(accountId: string): Promise<void>

  /** The workspaces in the service's last answer. */
  abstract getCachedWorkspaces(accountId: string): UserWorkspace[]
  abstract setCachedWorkspaces(accountId: string, workspaces: readonly UserWorkspace[]): Promise<void>

  /**
   * The workspaces that were active before the account ordered another one. The next one to become active is the
   * ordered one. Null if none is awaited.
   */
  abstract getActiveBeforeOrder(accountId: string): readonly string[] | null
  abstract setActiveBeforeOrder(accountId: string, workspaceIds: readonly string[] | null): Promise<void>

  abstract getWorkspaceReadCache(accountId: string, kind: WorkspaceReadKind): WorkspaceReadCache
  abstract setWorkspaceReadCache(
    accountId: string,
    kind: WorkspaceReadKind,
    cache: WorkspaceReadCache,
  ): Promise<void>
  /** Deletes the cached workspaces, too, but not the selection. */
  abstract clearWorkspaceReadCaches(accountId: string): Promise<void>
}
