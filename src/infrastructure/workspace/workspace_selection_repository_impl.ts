import { Subject } from 'rxjs'
import type { Guard } from '@/core/errors/guard'
import { list, orNull, parseJson } from '@/core/json/json_reader'
import {
  type UserWorkspace,
  type WorkspaceRoleType,
  workspaceRoleValues,
} from '@/domain/workspace/user_workspace'
import {
  dirtyReadCache,
  type WorkspaceReadCache,
  type WorkspaceReadKind,
} from '@/domain/workspace/workspace_read_cache'
import {
  type WorkspaceSelectionChange,
  type WorkspaceSelectionOrigin,
  WorkspaceSelectionRepository,
} from '@/domain/workspace/workspace_selection_repository'
import type { Preferences } from '@/platform/preferences/preferences'
import { AsyncMutex } from '@/platform/promises/async_mutex'
import {
  cachedWorkspaceToJson,
  readCachedWorkspace,
  readCacheToJson,
  readReadCache,
} from './cached_workspace_mapper'

const selectedKey = (accountId: string, role?: WorkspaceRoleType) =>
  `selected_workspace_id_${accountId}${role ? `_${workspaceRoleValues[role]}` : ''}`
const cachedKey = (accountId: string) => `cached_workspaces_${accountId}`
const activeBeforeKey = (accountId: string) => `active_workspaces_before_order_${accountId}`
const readKey = (accountId: string, kind: WorkspaceReadKind) => `workspace_read_v1_${kind}_${accountId}`

export class WorkspaceSelectionRepositoryImpl extends WorkspaceSelectionRepository {
  private readonly changes = new Subject<WorkspaceSelectionChange>()
  private readonly lock = new AsyncMutex()

  readonly selectionChanges = this.changes.asObservable()

  constructor(
    private readonly preferences: Preferences,
    private readonly guard: Guard,
  ) {
    super()
  }

  getSelectedWorkspaceId(accountId: string, role?: WorkspaceRoleType): string | null {
    return this.preferences.getString(selectedKey(accountId, role))
  }

  async selectWorkspace(
    accountId: string,
    { id, role }: UserWorkspace,
    { isCurrent, origin }: { isCurrent: () => boolean; origin: WorkspaceSelectionOrigin },
  ): Promise<void> {
    if (!isCurrent() || !accountId || !id) return
    if (origin === 'user') this.changes.next({ accountId, origin, phase: 'requested' })
    await this.change('selectWorkspace', async () => {
      if (!isCurrent()) return
      if (!(await this.preferences.set(selectedKey(accountId, role), id)))
        throw new Error('Workspace role selection could not be persisted.')
      if (!isCurrent()) return
      if (!(await this.preferences.set(selectedKey(accountId), id)))
        throw new Error('Workspace selection could not be persisted.')
      this.changes.next({ accountId, origin, phase: 'committed' })
    })
  }

  async clearSelectedWorkspaceId(accountId: string): Promise<void> {
    if (!accountId) return
    this.changes.next({ accountId, origin: 'user', phase: 'requested' })
    await this.change('clearSelectedWorkspaceId', async () => {
      if (!(await this.preferences.remove(selectedKey(accountId))))
        throw new Error('Workspace selection could not be cleared.')
      this.changes.next({ accountId, origin: 'user', phase: 'committed' })
    })
  }

  getCachedWorkspaces(accountId: string): UserWorkspace[] {
    const stored = this.preferences.getString(cachedKey(accountId))
    // A damaged cache is ignored, because the workspaces can be fetched again.
    const workspaces = stored ? parseJson(stored, orNull(list(orNull(readCachedWorkspace)))) : null
    return (workspaces ?? []).flatMap((workspace) => workspace ?? [])
  }

  async setCachedWorkspaces(accountId: string, workspaces: readonly UserWorkspace[]): Promise<void> {
    if (!accountId) return
    await this.preferences.set(cachedKey(accountId), JSON.stringify(workspaces.map(cachedWorkspaceToJson)))
  }

  getActiveBeforeOrder(accountId: string): readonly string[] | null {
    return this.preferences.getStrings(activeBeforeKey(accountId))
  }

  async setActiveBeforeOrder(accountId: string, workspaceIds: readonly string[] | null): Promise<void> {
    if (workspaceIds) await this.preferences.set(activeBeforeKey(accountId), workspaceIds)
    else await this.preferences.remove(activeBeforeKey(accountId))
  }

  getWorkspaceReadCache(accountId: string, kind: WorkspaceReadKind): WorkspaceReadCache {
    const stored = this.preferences.getString(readKey(accountId, kind))
    if (stored === null) return dirtyReadCache
    try {
      return parseJson(stored, readReadCache)
    } catch (error) {
      this.guard.capture(error, 'Workspace.cache.read')
      return dirtyReadCache
    }
  }

  setWorkspaceReadCache(
    accountId: string,
    kind: WorkspaceReadKind,
    cache: WorkspaceReadCache,
  ): Promise<void> {
    return this.observe('setWorkspaceReadCache', async () => {
      const json = JSON.stringify(readCacheToJson(cache))
      if (!(await this.preferences.set(readKey(accountId, kind), json)))
        throw new Error('Workspace freshness could not be saved.')
    })
  }

  async clearWorkspaceReadCaches(accountId: string): Promise<void> {
    await this.preferences.remove(readKey(accountId, 'memberships'))
    await this.preferences.remove(readKey(accountId, 'openRequests'))
    await this.preferences.remove(cachedKey(accountId))
  }

  /** Runs changes of the selection one after another, so that the last one wins. */
  private change(operation: string, action: () => Promise<void>): Promise<void> {
    return this.observe(operation, () => this.lock.synchronized(action))
  }

  private observe(operation: string, action: () => Promise<void>): Promise<void> {
    return this.guard.observe(action, `WorkspaceSelectionRepository.${operation}`)
  }
}
