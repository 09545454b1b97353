import type { AuthStateManager } from '@/application/account/auth_state_manager'
import { forAccount } from '@/core/context/account_context'
import type { Guard } from '@/core/errors/guard'
import { valueOr } from '@/core/errors/result'
import type { NetworkAvailability } from '@/domain/device/network_availability'
import type { WorkoutRunRepository } from '@/domain/workout/runs/workout_run_repository'

interface SyncServices {
  readonly accounts: Pick<AuthStateManager, 'currentUserId' | 'currentUserStream'>
  readonly network: NetworkAvailability
  readonly runs: Pick<WorkoutRunRepository, 'synchronize' | 'hasRetryableReports'>
  readonly guard: Guard
}

/** Sends the results of finished runs, whatever screen is open. If that fails, tries again at growing intervals. */
export class WorkoutSyncService {
  private isRunning = false
  /** How many attempts in a row have failed; at most 6. */
  private failures = 0
  private retry: ReturnType<typeof setTimeout> | undefined

  constructor(private readonly services: SyncServices) {}

  start(): void {
    const { accounts, network } = this.services
    const beginAnew = () => {
      this.failures = 0
      this.wake()
    }
    accounts.currentUserStream.subscribe(beginAnew)
    network.onConnectivityChanged.subscribe((isOnline) => isOnline && beginAnew())
    this.wake()
  }

  wake(): void {
    const { accounts, network, guard } = this.services
    if (this.isRunning || !network.isAvailable || accounts.currentUserId === null) return
    clearTimeout(this.retry)
    const accountId = accounts.currentUserId
    void guard.runBoundary(() => this.pass(accountId), 'WorkoutSyncService.run')
  }

  private async pass(accountId: string): Promise<void> {
    this.isRunning = true
    try {
      const { ok } = await forAccount(accountId, this.services.runs).synchronize()
      this.failures = ok ? 0 : Math.min(this.failures + 1, 6)
    } finally {
      this.isRunning = false
    }
    await this.planRetry()
  }

  /** Plans the next attempt, if there is more to send for the account that is on screen by now. */
  private async planRetry(): Promise<void> {
    const { accounts, runs } = this.services
    const accountId = accounts.currentUserId
    if (accountId === null) return
    const isNeeded = valueOr(await forAccount(accountId, runs).hasRetryableReports(), true)
    if (!isNeeded || this.isRunning || accounts.currentUserId === null) return
    const seconds = this.failures === 0 ? 30 : 5 * 2 ** this.failures
    clearTimeout(this.retry)
    this.retry = setTimeout(() => this.wake(), seconds * 1000)
  }
}
