import { filter, type Observable, ReplaySubject } from 'rxjs'
import type { AuthStateManager } from '@/application/account/auth_state_manager'
import { readWithWorkspaceAccessRetry } from '@/application/workspace/workspace_access'
import { AccountContext } from '@/core/context/account_context'
import { NetworkFailure } from '@/core/errors/failure'
import type { Guard } from '@/core/errors/guard'
import { failed, type Result, success, valueOr } from '@/core/errors/result'
import { localDay } from '@/core/json/calendar_day'
import { CancellationToken } from '@/core/network/cancellation_token'
import { concerns } from '@/domain/workout/dashboards/dashboard_change'
import {
  type DashboardRepository,
  isDenial,
  type StoredDashboard,
} from '@/domain/workout/dashboards/dashboard_repository'
import type { DashboardScope, DashboardSnapshot } from '@/domain/workout/dashboards/dashboard_snapshot'
import { asTrainedHere } from '../runs/trained_here'
import type { WorkoutRunDao } from '../runs/workout_run_dao'
import { readSnapshot, snapshotToJson } from './dashboard_dto'
import type { DashboardRemoteDataSource } from './dashboard_remote_data_source'
import type { DashboardStore } from './dashboard_store'

interface DashboardSources {
  readonly remote: Pick<DashboardRemoteDataSource, 'getStatistics'>
  readonly store: DashboardStore
  readonly runs: WorkoutRunDao
  readonly accounts: Pick<AuthStateManager, 'captureSession'>
  /** Whether the account has an active membership for the dashboard. */
  readonly isActiveIn: (scope: DashboardScope) => boolean
  readonly guard: Guard
  /** Returns the device's time, because the numbers are about the user's local day. */
  readonly now: () => Date
}

/** A running request to the service. */
interface Flight {
  readonly scope: DashboardScope
  readonly token: CancellationToken
  /** Emits if the service does not give a new member access yet, even to callers that join the request later. */
  readonly provisioning: ReplaySubject<void>
  readonly answer: Promise<Result<DashboardSnapshot>>
}

const overtaken = () => failed(NetworkFailure.fromCode('request_cancelled'))

export class DashboardRepositoryImpl implements DashboardRepository {
  private readonly flights = new Set<Flight>()
  private preloaded: { scope: DashboardScope; snapshot: DashboardSnapshot | null } | undefined

  constructor(private readonly sources: DashboardSources) {
    // Subscribes before anybody else: after a change, nobody may join a request that was sent before the change.
    sources.store.changes.subscribe((change) => this.end(({ scope }) => concerns(change, scope)))
  }

  async getStored(scope: DashboardScope): Promise<StoredDashboard> {
    const { store, accounts, guard } = this.sources
    const { dirty, snapshot } = await store.get(scope)
    if (!snapshot || !accounts.captureSession(scope.accountId)) return { snapshot: null, isOutdated: true }
    const read = await guard.runAsync(async () => readSnapshot(scope.role)(snapshot), {
      context: 'DashboardRepository.getStored',
    })
    return { snapshot: read.ok ? await this.asTrainedHere(scope, read.value) : null, isOutdated: dirty }
  }

  async preload(scope: DashboardScope): Promise<void> {
    const { snapshot } = await this.getStored(scope)
    this.preloaded = { scope, snapshot }
  }

  takePreloaded(scope: DashboardScope): DashboardSnapshot | null {
    const { preloaded } = this
    this.preloaded = undefined
    return preloaded && isSame(preloaded.scope, scope) ? preloaded.snapshot : null
  }

  refresh(scope: DashboardScope, { onProvisioning }: { onProvisioning?: () => void } = {}) {
    const running = [...this.flights].find((flight) => isSame(flight.scope, scope))
    const { provisioning, answer } = running ?? this.begin(scope)
    provisioning.subscribe(onProvisioning)
    return answer
  }

  cancel(scope: DashboardScope): void {
    this.end((flight) => isSame(flight.scope, scope))
  }

  watchChanges(scope: DashboardScope): Observable<unknown> {
    return this.sources.store.changes.pipe(filter((change) => concerns(change, scope)))
  }

  private begin(scope: DashboardScope): Flight {
    const token = new CancellationToken()
    const provisioning = new ReplaySubject<void>()
    const answer = this.ask(scope, token, () => provisioning.next()).finally(() =>
      this.flights.delete(flight),
    )
    const flight: Flight = { scope, token, provisioning, answer }
    this.flights.add(flight)
    return flight
  }

  private end(isMeant: (flight: Flight) => boolean): void {
    for (const flight of [...this.flights].filter(isMeant)) {
      flight.token.cancel()
      this.flights.delete(flight)
    }
  }

  private async ask(
    scope: DashboardScope,
    cancelToken: CancellationToken,
    onProvisioning: () => void,
  ): Promise<Result<DashboardSnapshot>> {
    const { remote, store, accounts, isActiveIn, guard, now } = this.sources
    const isSignedIn = accounts.captureSession(scope.accountId)
    const isWanted = () => isSignedIn?.() === true && !cancelToken.isCancelled
    const { generation } = await store.get(scope)
    if (!isWanted()) return overtaken()
    const day = now()
    const answer = await readWithWorkspaceAccessRetry({
      read: () =>
        AccountContext.run(scope.accountId, () =>
          guard.runAsync(
            () => remote.getStatistics(scope.role, { categoryId: scope.categoryId, day, cancelToken }),
            { context: 'DashboardRepository.refresh' },
          ),
        ),
      hasActiveMembership: () => isActiveIn(scope),
      onProvisioning,
    })
    if (!isWanted()) return overtaken()
    if (!answer.ok) {
      if (isDenial(answer.failure)) {
        await guard.runBoundary(() => store.forget(scope), 'DashboardRepository.forget')
      }
      return answer
    }
    const snapshot = { statistics: answer.value, fetchedAtUtc: now(), day: localDay(day) }
    const saved = await guard.runAsync(
      () => store.save(scope, { generation, snapshot: snapshotToJson(snapshot) }, isWanted),
      { context: 'DashboardRepository.save' },
    )
    // The numbers are returned even if they could not be stored, for example because the disk is full.
    return valueOr(saved, true) ? success(await this.asTrainedHere(scope, snapshot)) : overtaken()
  }

  private async asTrainedHere(
    { accountId }: DashboardScope,
    snapshot: DashboardSnapshot,
  ): Promise<DashboardSnapshot> {
    const { statistics } = snapshot
    if (statistics.role !== 'member' || !statistics.todaySession) return snapshot
    const { todaySession: told, todayCompletedCount } = statistics
    const { runs, guard } = this.sources
    const known = await guard.runAsync(() => asTrainedHere(runs, accountId, [told]), {
      context: 'DashboardRepository.asTrainedHere',
    })
    const [todaySession = told] = valueOr(known, [])
    const isNews = todaySession.status === 'Completed' && told.status !== 'Completed'
    return {
      ...snapshot,
      statistics: { ...statistics, todaySession, todayCompletedCount: todayCompletedCount + Number(isNews) },
    }
  }
}

const isSame = (one: DashboardScope, other: DashboardScope) =>
  one.accountId === other.accountId && one.categoryId === other.categoryId && one.role === other.role
