import type { SessionCheck } from '@/application/account/auth_state_manager'
import type { SecureTimeService } from '@/application/device/secure_time_service'
import { NetworkFailure } from '@/core/errors/failure'
import { canBrowse, membershipAt, type UserWorkspace } from '@/domain/workspace/user_workspace'
import {
  isCoolingDown,
  isFresh,
  outdated,
  type WorkspaceReadCache,
  type WorkspaceReadKind,
  workspaceReadKinds,
} from '@/domain/workspace/workspace_read_cache'
import type { WorkspaceRepository } from '@/domain/workspace/workspace_repository'
import type {
  WorkspaceSelectionOrigin,
  WorkspaceSelectionRepository,
} from '@/domain/workspace/workspace_selection_repository'
import { Cubit } from '@/platform/state_holders/cubit'
import type { AccountWorkspacesState } from './account_workspaces'

export interface MembershipSources {
  /** Asked on behalf of the account. */
  service: Pick<WorkspaceRepository, 'getMyWorkspaces' | 'getOpenRequestCount'>
  store: WorkspaceSelectionRepository
  time: Pick<SecureTimeService, 'now'>
  /** Null when the account is not signed in. */
  captureSession: () => SessionCheck | null
}

const nothingKnown: AccountWorkspacesState = {
  workspaces: [],
  selected: null,
  status: 'loading',
  failure: null,
  openOrders: 0,
}

/** In milliseconds. Timers cannot wait for months, so longer waits are split. */
const longestWait = 12 * 3_600_000

/** Loads the workspaces of one account, and remembers which one is selected. */
export class AccountMemberships extends Cubit<AccountWorkspacesState> {
  /** The workspaces in the service's last answer, and when it arrived. */
  private told: readonly UserWorkspace[]
  private toldAt: number | undefined
  private selectedId: string | null
  /** The ids of the workspaces that were active before the last order; null if no new workspace is awaited. */
  private activeBeforeOrder: readonly string[] | null
  private choices = 0
  private readonly running = new Map<WorkspaceReadKind, Promise<void>>()
  /** The latest values, including those that could not be stored, for example on a full disk. */
  private readonly caches = new Map<WorkspaceReadKind, WorkspaceReadCache>()
  private endOfPeriod: ReturnType<typeof setTimeout> | undefined

  constructor(
    private readonly accountId: string,
    private readonly sources: MembershipSources,
  ) {
    super(nothingKnown)
    const { store } = sources
    this.selectedId =
      store.getSelectedWorkspaceId(accountId) ?? store.getSelectedWorkspaceId(accountId, 'member')
    this.activeBeforeOrder = store.getActiveBeforeOrder(accountId)
    this.told = store.getCachedWorkspaces(accountId)
    this.toldAt = this.cache('memberships').fetchedAtUtc?.getTime()
    this.patch({ openOrders: this.cache('openRequests').count ?? 0 })
    if (this.told.length > 0 || this.toldAt !== undefined) this.show()
  }

  async refresh({ force = false } = {}): Promise<void> {
    await Promise.all([
      this.refreshMemberships(force),
      this.read('openRequests', force, (wanted) => this.readOpenOrders(wanted)),
    ])
  }

  async select(workspaceId: string, origin: WorkspaceSelectionOrigin): Promise<boolean> {
    const workspace = this.state.workspaces.find(({ id }) => id === workspaceId)
    if (!workspace) return false
    this.patch({ selected: workspace })
    const choosing = this.choose(workspace, origin)
    await this.keepActiveBeforeOrder(null)
    await choosing
    return true
  }

  async ordered(): Promise<void> {
    // Before the first answer, every workspace would look new.
    if (this.state.status === 'ready') {
      const active = this.state.workspaces.flatMap(({ id, isActive }) => (isActive ? id : []))
      await this.keepActiveBeforeOrder(active)
    }
    await this.outdate()
    await this.refresh()
  }

  async countOpenOrders(openOrders: number): Promise<void> {
    // The answer to a running request is ignored, because it may be older.
    this.overtake('openRequests')
    await this.setOpenOrders(openOrders)
  }

  /** Marks the stored answers as outdated. Does nothing for a notification that has already done so. */
  async outdate(notificationId?: string): Promise<void> {
    for (const kind of workspaceReadKinds) {
      const cache = this.cache(kind)
      if (notificationId && cache.notificationIds.includes(notificationId)) continue
      this.overtake(kind)
      await this.keep(kind, outdated(cache, notificationId))
    }
  }

  /** Called when the account has signed out. Its selected workspace stays stored for the next sign-in. */
  async forget(): Promise<void> {
    clearTimeout(this.endOfPeriod)
    for (const kind of workspaceReadKinds) this.overtake(kind)
    this.told = []
    this.caches.clear()
    this.emit(nothingKnown)
    await this.sources.store.clearWorkspaceReadCaches(this.accountId)
  }

  private refreshMemberships(force: boolean): Promise<void> {
    return this.read('memberships', force, (wanted) => this.readMemberships(wanted))
  }

  private async read(
    kind: WorkspaceReadKind,
    force: boolean,
    ask: (wanted: () => boolean) => Promise<void>,
  ): Promise<void> {
    const running = this.running.get(kind)
    if (running && !force) return running
    const now = this.sources.time.now()
    const cache = this.cache(kind)
    if (!force && (isFresh(cache, now) || isCoolingDown(cache, now))) {
      // The last request failed a moment ago, for example just before a restart, and there are no stored workspaces.
      if (kind === 'memberships' && this.state.status === 'loading') {
        this.patch({ status: 'failed', failure: new NetworkFailure() })
      }
      return
    }
    const session = this.sources.captureSession()
    if (!session) return
    const work = ask(this.begin(kind, session))
    this.running.set(kind, work)
    await work
    if (this.running.get(kind) === work) this.running.delete(kind)
  }

  private async readMemberships(wanted: () => boolean): Promise<void> {
    const { status } = this.state
    this.patch({ failure: null, status: status === 'failed' ? 'loading' : status })
    const answer = await this.sources.service.getMyWorkspaces()
    if (!wanted()) return
    if (!answer.ok) {
      this.patch({ failure: answer.failure, status: status === 'ready' ? status : 'failed' })
      return this.keepAttempt('memberships')
    }
    this.told = answer.value
    this.toldAt = this.sources.time.now()
    this.show()
    await this.sources.store.setCachedWorkspaces(this.accountId, answer.value)
    if (wanted()) await this.keepAnswer('memberships', null)
  }

  private async readOpenOrders(wanted: () => boolean): Promise<void> {
    const answer = await this.sources.service.getOpenRequestCount()
    if (!wanted()) return
    if (!answer.ok) return this.keepAttempt('openRequests')
    await this.setOpenOrders(answer.value)
  }

  private async setOpenOrders(openOrders: number): Promise<void> {
    const isFulfilled = openOrders < this.state.openOrders
    this.patch({ openOrders })
    await this.keepAnswer('openRequests', openOrders)
    // An order is no longer open, perhaps because it was completed. So the memberships are needed again: the answer to
    // a running request may be older.
    if (isFulfilled) await this.refreshMemberships(true)
  }

  /** Shows the workspaces of the last answer as they are now: membership periods may have ended since. */
  private show(): void {
    const now = this.sources.time.now()
    const workspaces = this.told
      .map((workspace) => membershipAt(workspace, { told: this.toldAt ?? now, now }))
      .filter((workspace) => canBrowse(workspace, now))
    this.patch({ workspaces, selected: this.pick(workspaces), status: 'ready' })
    this.awaitEndOfPeriod(workspaces, now)
  }

  private pick(workspaces: readonly UserWorkspace[]): UserWorkspace | null {
    const before = this.activeBeforeOrder
    const bought = before && workspaces.find(({ id, isActive }) => isActive && !before.includes(id))
    if (bought) void this.keepActiveBeforeOrder(null)
    const picked =
      bought ??
      workspaces.find(({ id }) => id === this.selectedId) ??
      workspaces.find(({ role }) => role === 'member') ??
      workspaces[0]
    if (picked && picked.id !== this.selectedId) void this.choose(picked, 'automatic')
    return picked ?? null
  }

  private async choose(workspace: UserWorkspace, origin: WorkspaceSelectionOrigin): Promise<void> {
    const choice = ++this.choices
    this.selectedId = workspace.id
    const isCurrent = () => choice === this.choices
    try {
      await this.sources.store.selectWorkspace(this.accountId, workspace, { isCurrent, origin })
    } catch {
      // The store has reported the error. The choice holds until the next start.
    }
  }

  private keepActiveBeforeOrder(workspaceIds: readonly string[] | null): Promise<void> {
    this.activeBeforeOrder = workspaceIds
    return this.sources.store.setActiveBeforeOrder(this.accountId, workspaceIds)
  }

  /** Updates the state when the next membership period ends, because its workspace may be on screen then. */
  private awaitEndOfPeriod(workspaces: readonly UserWorkspace[], now: number): void {
    clearTimeout(this.endOfPeriod)
    const ends = workspaces.flatMap(({ isActive, periodEndUtc }) =>
      isActive && periodEndUtc && periodEndUtc.getTime() > now ? periodEndUtc.getTime() : [],
    )
    if (ends.length === 0) return
    const end = Math.min(...ends)
    this.endOfPeriod = setTimeout(
      () => {
        this.show()
        // The membership may have been renewed on another device.
        if (this.sources.time.now() >= end) void this.refresh({ force: true })
      },
      Math.min(end - now, longestWait),
    )
  }

  /** Makes the answer to a running request obsolete. */
  private overtake(kind: WorkspaceReadKind): void {
    this.begin(kind)
    this.running.delete(kind)
  }

  private cache(kind: WorkspaceReadKind): WorkspaceReadCache {
    return this.caches.get(kind) ?? this.sources.store.getWorkspaceReadCache(this.accountId, kind)
  }

  private keepAnswer(kind: WorkspaceReadKind, count: number | null): Promise<void> {
    const now = new Date(this.sources.time.now())
    const { notificationIds } = this.cache(kind)
    return this.keep(kind, { fetchedAtUtc: now, attemptedAtUtc: now, dirty: false, count, notificationIds })
  }

  private keepAttempt(kind: WorkspaceReadKind): Promise<void> {
    return this.keep(kind, { ...this.cache(kind), attemptedAtUtc: new Date(this.sources.time.now()) })
  }

  private async keep(kind: WorkspaceReadKind, cache: WorkspaceReadCache): Promise<void> {
    this.caches.set(kind, cache)
    try {
      await this.sources.store.setWorkspaceReadCache(this.accountId, kind, cache)
    } catch {
      // The store has reported the error. `caches` has the value until the application ends.
    }
  }
}
