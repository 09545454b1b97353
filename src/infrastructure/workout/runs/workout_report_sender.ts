import { FormatException } from '@/core/exceptions/format_exception'
import {
  ConflictException,
  ForbiddenException,
  NetworkException,
  ServerException,
  ValidationException,
} from '@/core/exceptions/server_exception'
import type { JsonRecord } from '@/core/json/json_reader'
import type { ClockReading } from '@/domain/workout/runs/run_times'
import type { WorkoutRun } from '@/domain/workout/runs/workout_run'
import type { DashboardStore } from '../dashboards/dashboard_store'
import type { WorkoutRunDao } from './workout_run_dao'
import type { WorkoutRunRemoteDataSource } from './workout_run_remote_data_source'

/** In milliseconds: if the last answer of the service is not older, the device's date can hardly have changed since. */
const minute = 60_000

const refusals = [ForbiddenException, ValidationException]

/** Sends results of finished runs. Each stays on this device until the service has confirmed its content. */
export class WorkoutReportSender {
  private readonly underway = new Map<string, Promise<void>>()

  constructor(
    private readonly runs: Pick<
      WorkoutRunDao,
      'get' | 'mark' | 'settleReport' | 'forgetTimes' | 'acknowledge'
    >,
    private readonly remote: Pick<WorkoutRunRemoteDataSource, 'get' | 'submitReport'>,
    private readonly dashboards: Pick<DashboardStore, 'invalidateAfterRun'>,
    private readonly readClocks: () => ClockReading,
  ) {}

  /** If the result is being sent already, returns the same promise. */
  send(accountId: string, runId: string): Promise<void> {
    const key = `${accountId}/${runId}`
    const sending =
      this.underway.get(key) ?? this.deliver(accountId, runId).finally(() => this.underway.delete(key))
    this.underway.set(key, sending)
    return sending
  }

  private async deliver(accountId: string, runId: string): Promise<void> {
    const { runs } = this
    const run = await runs.get(accountId, runId)
    if (run?.syncStatus !== 'pending' && run?.syncStatus !== 'syncing') return
    await runs.mark(accountId, runId, 'syncing')
    try {
      await this.hearTime(runId)
      const report = await runs.settleReport(accountId, runId, this.readClocks())
      const answer = await this.remote.submitReport(run, report)
      if (!confirms(answer, run, report, accountId)) {
        throw new FormatException('Invalid workout report acknowledgement')
      }
      await runs.acknowledge(accountId, runId, answer)
    } catch (error) {
      // Keeps the times after a conflict: the service may have this very result, and accepts it again only unchanged.
      const mayBeItsTimes = error instanceof ValidationException && !(error instanceof ConflictException)
      if (mayBeItsTimes) await runs.forgetTimes(accountId, runId)
      // A refused result would probably be refused again. Any other error may be gone next time.
      const status = refusals.some((refusal) => error instanceof refusal) ? 'blocked' : 'pending'
      const failure = error instanceof ServerException ? error.code : 'network_error'
      await runs.mark(accountId, runId, status, failure)
      throw error
    }
    await this.dashboards.invalidateAfterRun(accountId, run.assignmentId)
  }

  /** Makes sure that the service's time is known. It comes with every answer, even with a refusal. */
  private async hearTime(runId: string): Promise<void> {
    const { device, ahead, toldAt } = this.readClocks()
    const since = device + ahead - toldAt
    if (since >= 0 && since < minute) return
    await this.remote.get(runId).catch((error: unknown) => {
      if (error instanceof NetworkException) throw error
    })
  }
}

/** Whether the answer confirms the result of this run. Times and notes are not compared. */
function confirms(answer: JsonRecord, run: WorkoutRun, report: JsonRecord, accountId: string): boolean {
  const { completedStages, totalStages } = report
  const expected = {
    id: run.id,
    assignmentId: run.assignmentId,
    assignedWorkoutSessionId: run.assignedWorkoutSessionId,
    recordedByUserId: accountId,
    status: completedStages === totalStages ? 'Completed' : 'Incomplete',
    completedStages,
    totalStages,
  }
  return (
    Object.entries(expected).every(([key, value]) => answer[key] === value) &&
    typeof answer.executionOrdinal === 'number' &&
    answer.executionOrdinal >= 1
  )
}
