import type { Observable } from 'rxjs'
import { AuthenticationFailure, type Failure, ForbiddenFailure } from '@/core/errors/failure'
import type { Result } from '@/core/errors/result'
import type { DashboardScope, DashboardSnapshot } from './dashboard_snapshot'

export interface StoredDashboard {
  /** The last numbers. */
  readonly snapshot: DashboardSnapshot | null
  /** Something may have changed since. */
  readonly isOutdated: boolean
}

/** The numbers that a home shows: there at once, then brought up to date. */
export abstract class DashboardRepository {
  abstract getStored(scope: DashboardScope): Promise<StoredDashboard>
  /** Reads the last numbers for a home that is about to be shown. */
  abstract preload(scope: DashboardScope): Promise<void>
  /** Gives them once: they stand in the first picture, before anything has been asked. */
  abstract takePreloaded(scope: DashboardScope): DashboardSnapshot | null
  /**
   * Asks the service. Whoever asks meanwhile gets the same answer. `onProvisioning`: access is still being prepared,
   * which takes some seconds.
   */
  abstract refresh(
    scope: DashboardScope,
    options?: { onProvisioning?: () => void },
  ): Promise<Result<DashboardSnapshot>>
  /** Nobody waits for the answer any more. */
  abstract cancel(scope: DashboardScope): void
  /** Tells when the numbers have become old by what the account has done. */
  abstract watchChanges(scope: DashboardScope): Observable<unknown>
}

/** The numbers are not for this account, or no longer; anything else may be better the next time. */
export function isDenial(failure: Failure): boolean {
  return (
    failure instanceof AuthenticationFailure ||
    (failure instanceof ForbiddenFailure && failure.messageKey !== 'label.workspace_access_provisioning')
  )
}
