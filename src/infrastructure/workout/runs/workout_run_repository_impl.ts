import { AccountContext } from '@/core/context/account_context'
import type { Guard } from '@/core/errors/guard'
import { FormatException } from '@/core/exceptions/format_exception'
import { ForbiddenException, NetworkException } from '@/core/exceptions/server_exception'
import type { JsonReader } from '@/core/json/json_reader'
import type { WorkoutRun, WorkoutStartPreview } from '@/domain/workout/runs/workout_run'
import type { WorkoutRunRepository } from '@/domain/workout/runs/workout_run_repository'
import type { AppDatabase } from '@/infrastructure/database/app_database'
import type { DashboardStore } from '../dashboards/dashboard_store'
import type { StoredAnswers } from '../offline/stored_answers'
import { documentKeys } from '../offline/workout_document_dao'
import { WorkoutReportSender } from './workout_report_sender'
import { WorkoutRunDao } from './workout_run_dao'
import { readStartPreview, readWorkoutRunPage, type StartPreviewDto } from './workout_run_dto'
import type { WorkoutRunRemoteDataSource } from './workout_run_remote_data_source'
import { createWorkoutRun, planWorkoutRun } from './workout_run_work'

interface RunServices {
  readonly database: AppDatabase
  readonly remote: Pick<WorkoutRunRemoteDataSource, 'list' | 'getStartPreview' | 'get' | 'submitReport'>
  readonly answers: StoredAnswers
  readonly dashboards: Pick<DashboardStore, 'invalidateAfterRun'>
  readonly guard: Guard
  /** The device's clock: the service compares start and end of a run with its own. */
  readonly now: () => Date
  /** Somebody has to try again: the result of a run that has just ended did not go out. */
  readonly onResultLeft: () => void
}

export class WorkoutRunRepositoryImpl implements WorkoutRunRepository {
  private readonly runs: WorkoutRunDao
  private readonly sender: WorkoutReportSender

  constructor(private readonly services: RunServices) {
    this.runs = new WorkoutRunDao(services.database)
    this.sender = new WorkoutReportSender(this.runs, services.remote, services.dashboards)
  }

  list(assignmentId: string, cursor: string | null) {
    return this.guarded('list', async (accountId) => {
      if (cursor !== null) return this.services.answers.read(...this.pageOf(assignmentId, cursor))
      const page = this.pageOf(assignmentId, null)
      const ofDevice = await this.runs.listOfAssignment(accountId, assignmentId)
      // Who has runs here does not wait for those of the service for long.
      const answer =
        ofDevice.length > 0
          ? (await this.services.answers.find(...page))?.value
          : await this.services.answers.read(...page)
      const told = answer ?? { items: [], next: null }
      // What the service has comes with its pages, if there are any.
      const isUntold = ({ syncStatus }: WorkoutRun) => syncStatus !== 'synced' || told.items.length === 0
      return { items: merge(told.items, ofDevice.filter(isUntold)), next: told.next }
    })
  }

  listRecent(assignmentId: string) {
    return this.guarded('listRecent', async (accountId) => {
      const { answers } = this.services
      const told = await answers.find(...this.pageOf(assignmentId, null))
      const ofDevice = await this.runs.listOfAssignment(accountId, assignmentId)
      if (!told && ofDevice.length === 0) throw new NetworkException('network_error')
      return merge(told?.value.items ?? [], ofDevice)
    })
  }

  get(runId: string) {
    return this.guarded(
      'get',
      async (accountId) => (await this.runs.get(accountId, runId)) ?? this.services.remote.get(runId),
    )
  }

  preview(assignmentId: string, sessionId: string) {
    return this.guarded('preview', async (accountId): Promise<WorkoutStartPreview> => {
      const { answers, remote, database } = this.services
      const session = { assignmentId, sessionId }
      const told = await answers.find(
        [documentKeys.preview(assignmentId, sessionId)],
        () => remote.getStartPreview(assignmentId, sessionId),
        previewOf(session),
      )
      const { warnings = [], ordinal = null, suggestedDate = null } = told?.value ?? {}
      const isTold = told !== null && !told.isStored
      const planned = await database.perform(planWorkoutRun, {
        accountId,
        ...session,
        floor: ordinal ?? 1,
        isToldNow: isTold && ordinal !== null,
      })
      if (!planned) throw new NetworkException('network_error')
      return {
        ...session,
        id: planned.runId ?? crypto.randomUUID(),
        executionOrdinal: planned.ordinal,
        warnings: isTold ? warnings : [...warnings, 'supervision_unverified'],
        suggestedDate: planned.runId === null ? suggestedDate : null,
      }
    })
  }

  create(preview: WorkoutStartPreview) {
    return this.guarded('create', async (accountId) => {
      const { database, now } = this.services
      const runId = await database.perform(createWorkoutRun, { accountId, preview, now: now() })
      if (runId === null) throw new ForbiddenException()
      return runId
    })
  }

  open(runId: string) {
    return this.guarded('open', (accountId) => this.runs.open(accountId, runId))
  }

  start(runId: string) {
    return this.guarded('start', async (accountId) => {
      if (!(await this.runs.start(accountId, runId, this.services.now()))) {
        throw new Error('Run is already finished')
      }
    })
  }

  advance(runId: string, completed: number, position: string) {
    return this.guarded('advance', (accountId) => this.runs.advance(accountId, runId, completed, position))
  }

  savePosition(runId: string, position: string) {
    return this.guarded('savePosition', (accountId) => this.runs.savePosition(accountId, runId, position))
  }

  finish(runId: string, result: { totalStages: number; notes: string }) {
    return this.guarded('finish', async (accountId) => {
      const { guard, now, onResultLeft } = this.services
      const run = await this.runs.finish(accountId, runId, { ...result, now: now() })
      void guard.runBoundary(
        () =>
          this.sender.send(accountId, runId).catch((error: unknown) => {
            onResultLeft()
            throw error
          }),
        'WorkoutRunRepository.submitReport',
      )
      return run
    })
  }

  watch(runId: string) {
    return this.runs.watch(AccountContext.currentId, runId)
  }

  synchronize(runId?: string) {
    return this.guarded('synchronize', async (accountId) => {
      if (runId !== undefined) {
        await this.runs.unblock(accountId, runId)
        return this.sender.send(accountId, runId)
      }
      // Who is here now has signed in again since.
      await this.runs.unblockAfter(accountId, 'authentication_error')
      const errors: unknown[] = []
      for (const id of await this.runs.listQueued(accountId)) {
        await this.sender.send(accountId, id).catch((error: unknown) => errors.push(error))
      }
      if (errors.length > 0) throw errors[0]
    })
  }

  hasUnsentResults() {
    return this.guarded('hasUnsentResults', (accountId) => this.runs.hasUnsent(accountId))
  }

  hasRetryableReports() {
    return this.guarded('hasRetryableReports', async (accountId) => {
      const queued = await this.runs.listQueued(accountId)
      return queued.length > 0
    })
  }

  private guarded<T>(operation: string, work: (accountId: string) => Promise<T>) {
    return this.services.guard.runAsync(async () => work(AccountContext.currentId), {
      context: `WorkoutRunRepository.${operation}`,
    })
  }

  private pageOf(assignmentId: string, cursor: string | null) {
    const ask = () => this.services.remote.list(assignmentId, cursor)
    return [[documentKeys.history(assignmentId, cursor)], ask, readWorkoutRunPage] as const
  }
}

function previewOf(session: { assignmentId: string; sessionId: string }): JsonReader<StartPreviewDto> {
  return (value, name) => {
    const preview = readStartPreview(value, name)
    if (preview.assignmentId !== session.assignmentId || preview.sessionId !== session.sessionId) {
      throw new FormatException('Preview scope mismatch')
    }
    return preview
  }
}

/** Newest first. This device knows better what it has not sent yet. */
function merge(told: readonly WorkoutRun[], ofDevice: readonly WorkoutRun[]): WorkoutRun[] {
  const byId = new Map(told.map((run) => [run.id, run]))
  for (const run of ofDevice) {
    if (run.syncStatus !== 'synced' || !byId.has(run.id)) byId.set(run.id, run)
  }
  return [...byId.values()].sort((one, other) => timeOf(other) - timeOf(one))
}

/** An unfinished run is newer than all others. */
function timeOf({ completedAtUtc, startedAtUtc, scheduledDate, status }: WorkoutRun): number {
  if (status === 'planned' || status === 'inProgress') return Number.MAX_VALUE
  return (completedAtUtc ?? startedAtUtc ?? scheduledDate)?.getTime() ?? 0
}
