import type { Failure } from '@/core/errors/failure'
import { type DashboardRepository, isDenial } from '@/domain/workout/dashboards/dashboard_repository'
import {
  type DashboardScope,
  type DashboardSnapshot,
  isFreshSnapshot,
  isOfDay,
} from '@/domain/workout/dashboards/dashboard_snapshot'
import type { DashboardStatistics } from '@/domain/workout/dashboards/dashboard_statistics'
import { deviceTime } from '@/platform/calendar/device_time'
import { Cubit } from '@/platform/state_holders/cubit'

export interface DashboardState {
  /** The last known numbers. */
  readonly statistics: DashboardStatistics | null
  /** Whether the numbers are from today. Otherwise, what they say about today must not be shown. */
  readonly isOfToday: boolean
  /** The numbers may have changed since they were fetched. */
  readonly isStale: boolean
  /** `provisioning`: the service is still preparing the account's access, which takes some seconds. */
  readonly activity: 'loading' | 'provisioning' | null
  /** Why the last request has failed. */
  readonly failure: Failure | null
}

/** The numbers on a home page. Asks the service only while the user can see the page. */
export class DashboardCubit extends Cubit<DashboardState> {
  private isVisible = false

  constructor(
    private readonly scope: DashboardScope,
    private readonly dashboards: DashboardRepository,
  ) {
    super({ ...shown(dashboards.takePreloaded(scope)), isStale: false, activity: 'loading', failure: null })
    this.own(dashboards.watchChanges(scope).subscribe(() => void this.refresh()))
    this.own(() => dashboards.cancel(scope))
  }

  setVisible(isVisible: boolean): void {
    this.isVisible = isVisible
    if (isVisible) void this.load({ isForced: false })
    else {
      this.begin('load')
      this.dashboards.cancel(this.scope)
    }
  }

  readonly refresh = (): Promise<void> => this.load({ isForced: true })

  private async load({ isForced }: { isForced: boolean }): Promise<void> {
    if (!this.isVisible) return
    const wanted = this.begin('load')
    const { snapshot, isOutdated } = await this.dashboards.getStored(this.scope)
    if (!wanted()) return
    const known = shown(snapshot)
    const isStale = isOutdated || !snapshot || !isFreshSnapshot(snapshot, deviceTime())
    if (!isStale && !isForced) {
      return this.emit({ ...known, isStale, activity: null, failure: null })
    }
    this.emit({ ...known, isStale, activity: 'loading', failure: null })
    const answer = await this.dashboards.refresh(this.scope, {
      onProvisioning: () => wanted() && this.patch({ isStale: true, activity: 'provisioning' }),
    })
    if (!wanted()) return
    if (answer.ok) {
      const isOld = !isFreshSnapshot(answer.value, deviceTime())
      this.emit({ ...shown(answer.value), isStale: isOld, activity: null, failure: null })
    } else {
      const { failure } = answer
      const { statistics, isOfToday } = isDenial(failure) ? shown(null) : this.state
      this.emit({ statistics, isOfToday, isStale: true, activity: null, failure })
    }
  }
}

const shown = (snapshot: DashboardSnapshot | null): Pick<DashboardState, 'statistics' | 'isOfToday'> => ({
  statistics: snapshot?.statistics ?? null,
  isOfToday: snapshot !== null && isOfDay(snapshot, deviceTime()),
})
