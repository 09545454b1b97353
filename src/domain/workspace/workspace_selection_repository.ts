import type { Observable } from 'rxjs'
import type { UserWorkspace, WorkspaceRoleType } from './user_workspace'
import type { WorkspaceReadCache, WorkspaceReadKind } from './workspace_read_cache'

/** Who has chosen. */
export type WorkspaceSelectionOrigin = 'user' | 'automatic' | 'notification'

export interface WorkspaceSelectionChange {
  accountId: string
  origin: WorkspaceSelectionOrigin
  /** `requested`: the user has chosen, and nothing is stored yet. `committed`: it is. */
  phase: 'requested' | 'committed'
}

/** Which workspace each account has open on this device, and what is known of its workspaces without asking. */
export abstract class WorkspaceSelectionRepository {
  /** Emits inside the call that makes the change. */
  abstract readonly selectionChanges: Observable<WorkspaceSelectionChange>

  /** The one selected last, in any role or in the given one. */
  abstract getSelectedWorkspaceId(accountId: string, role?: WorkspaceRoleType): string | null
  /** Selections are stored in the order of the calls; one that `isCurrent` no longer stands by is dropped. */
  abstract selectWorkspace(
    accountId: string,
    workspace: UserWorkspace,
    selection: { isCurrent: () => boolean; origin: WorkspaceSelectionOrigin },
  ): Promise<void>
  abstract clearSelectedWorkspaceId(accountId: string): Promise<void>

  /** What the service told last. */
  abstract getCachedWorkspaces(accountId: string): UserWorkspace[]
  abstract setCachedWorkspaces(accountId: string, workspaces: readonly UserWorkspace[]): Promise<void>

  /** The workspaces that were active when the last order was made: a further one is what was ordered. */
  abstract getActiveBeforeOrder(accountId: string): readonly string[] | null
  abstract setActiveBeforeOrder(accountId: string, workspaceIds: readonly string[] | null): Promise<void>

  abstract getWorkspaceReadCache(accountId: string, kind: WorkspaceReadKind): WorkspaceReadCache
  abstract setWorkspaceReadCache(
    accountId: string,
    kind: WorkspaceReadKind,
    cache: WorkspaceReadCache,
  ): Promise<void>
  /** Forgets the cached workspaces too, but not the selection. */
  abstract clearWorkspaceReadCaches(accountId: string): Promise<void>
}
