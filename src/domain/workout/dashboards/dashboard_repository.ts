import type { Observable } from 'rxjs'
import { AuthenticationFailure, type Failure, ForbiddenFailure } from '@/core/errors/failure'
import type { Result } from '@/core/errors/result'
import type { DashboardScope, DashboardSnapshot } from './dashboard_snapshot'

export interface StoredDashboard {
  /** The numbers that were stored last; null if there are none. */
  readonly snapshot: DashboardSnapshot | null
  /** Something may have changed since the numbers were stored. */
  readonly isOutdated: boolean
}

/** The numbers on a home page. Stored ones can be shown at once, until `refresh` brings new ones. */
export abstract class DashboardRepository {
  abstract getStored(scope: DashboardScope): Promise<StoredDashboard>
  /** Reads the stored numbers in advance, for a home page that is about to be opened. */
  abstract preload(scope: DashboardScope): Promise<void>
  /** Returns the preloaded numbers once, for the first render of the home page; null if there are none for it. */
  abstract takePreloaded(scope: DashboardScope): DashboardSnapshot | null
  /**
   * Asks the service for new numbers. Calls for the same dashboard share one request. `onProvisioning` is called if the
   * account's access is still being prepared, which takes some seconds.
   */
  abstract refresh(
    scope: DashboardScope,
    options?: { onProvisioning?: () => void },
  ): Promise<Result<DashboardSnapshot>>
  /** Cancels the running request, because nobody waits for its answer any more. */
  abstract cancel(scope: DashboardScope): void
  /** Emits when the numbers may have changed, for example by an action of the account or of somebody else. */
  abstract watchChanges(scope: DashboardScope): Observable<unknown>
}

/** Whether the service denies the account access to the numbers. After any other failure, a retry may succeed. */
export function isDenial(failure: Failure): boolean {
  return (
    failure instanceof AuthenticationFailure ||
    (failure instanceof ForbiddenFailure && failure.messageKey !== 'label.workspace_access_provisioning')
  )
}
