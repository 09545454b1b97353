/*
 * Works from the runs stored on this device and combines them with what the service answers. A run
 * is planned by `preview`, then `create`, `start`, `advance` and `finish` write it to the local
 * database, and `finish` also sends the result in the background. A result that could not be sent
 * then can go out later through `synchronize` or `sendAll`. `guarded` passes the current account
 * to the work and turns its outcome into a `Result`.
 */
import { AccountContext } from '@/core/context/account_context'
import type { Guard } from '@/core/errors/guard'
import type { Result } from '@/core/errors/result'
import { FormatException } from '@/core/exceptions/format_exception'
import { ForbiddenException, NetworkException } from '@/core/exceptions/server_exception'
import { localDay } from '@/core/json/calendar_day'
import type { JsonReader } from '@/core/json/json_reader'
import type { Page } from '@/core/json/page'
import { resolveLoad } from '@/domain/workout/programs/prescription'
import { rowsOf } from '@/domain/workout/programs/program_tree'
import type { ClockReading } from '@/domain/workout/runs/run_times'
import {
  compareRuns,
  type OpenRun,
  type WorkoutRun,
  type WorkoutStartPreview,
} from '@/domain/workout/runs/workout_run'
import type { WorkoutRunRepository } from '@/domain/workout/runs/workout_run_repository'
import type { AppDatabase } from '@/infrastructure/database/app_database'
import type { ServiceClock } from '@/infrastructure/device/service_clock'
import { readAssignmentDetails } from '../assignments/workout_assignment_dto'
import type { WorkoutAssignmentRemoteDataSource } from '../assignments/workout_assignment_remote_data_source'
import type { DashboardStore } from '../dashboards/dashboard_store'
import type { StoredAnswers } from '../offline/stored_answers'
import { documentKeys } from '../offline/workout_document_dao'
import { WorkoutReportSender } from './workout_report_sender'
import { WorkoutRunDao } from './workout_run_dao'
import { readStartPreview, readWorkoutRunPage, type StartPreviewDto } from './workout_run_dto'
import type { WorkoutRunRemoteDataSource } from './workout_run_remote_data_source'
import { createWorkoutRun, measureWorkoutRun, planWorkoutRun } from './workout_run_work'

/**
 * The repository does not call `submitReport` or `invalidateAfterRun` itself; both are handed on
 * to the report sender.
 */
interface RunServices {
  readonly database: AppDatabase
  readonly remote: Pick<WorkoutRunRemoteDataSource, 'list' | 'getStartPreview' | 'get' | 'submitReport'>
  readonly assignments: Pick<WorkoutAssignmentRemoteDataSource, 'get'>
  readonly answers: StoredAnswers
  readonly dashboards: Pick<DashboardStore, 'invalidateAfterRun'>
  readonly guard: Guard
  readonly now: () => Date
  /** Returns the milliseconds of a monotonic clock, which does not change with the device's date. */
  readonly countElapsed: () => number
  readonly serviceClock: Pick<ServiceClock, 'told'>
  /** Called if the result of a run that has just ended could not be sent, so that it is sent again later. */
  readonly onResultLeft: () => void
}

const name = 'WorkoutRunRepository'

/**
 * The cursor of the second page, which is the first one of the service. The page before it contains the runs on this
 * device.
 */
const ofService = 'service'

export class WorkoutRunRepositoryImpl implements WorkoutRunRepository {
  private readonly runs: WorkoutRunDao
  private readonly sender: WorkoutReportSender
  /**
   * Made once for each repository and put into its clock readings. Readings with the same id come
   * from the same instance, so their counted milliseconds can be compared.
   */
  private readonly startId = crypto.randomUUID()

  constructor(private readonly services: RunServices) {
    this.runs = new WorkoutRunDao(services.database)
    // Field initializers run before this body, so `readClocks` already exists here although it is
    // declared further down.
    this.sender = new WorkoutReportSender(this.runs, services.remote, services.dashboards, this.readClocks)
  }

  /**
   * A null cursor gives the runs of this device without a request. The next cursor, 'service',
   * asks for the service's first page, and after that the service's own cursors are passed through
   * unchanged.
   */
  async list(assignmentId: string, cursor: string | null): Promise<Result<Page<WorkoutRun>>> {
    // Read before any waiting, so that the device's runs belong to the account that asked, even if
    // the account changes during the request.
    const accountId = AccountContext.currentId
    const ofDevice = () => this.runs.listOfAssignment(accountId, assignmentId)
    if (cursor === null)
      return this.guarded('list', async () => ({ items: await ofDevice(), next: ofService }))
    const page = this.pageOf(assignmentId, cursor === ofService ? null : cursor)
    return this.services.answers.read(`${name}.list`, page, async ({ items, next }) => {
      // An unsent run replaces the service's copy with the same id. One that is not on the
      // service's page is not added, because the device's page has already shown it.
      const unsent = (await ofDevice()).filter(isUnsent)
      return { items: items.map((run) => unsent.find(({ id }) => id === run.id) ?? run), next }
    })
  }

  listRecent(assignmentId: string) {
    const accountId = AccountContext.currentId
    const ofDevice = () => this.runs.listOfAssignment(accountId, assignmentId)
    return this.services.answers.read(
      `${name}.listRecent`,
      this.pageOf(assignmentId, null),
      async ({ items }) => {
        // Starts with the service's runs and lets the device add or replace some. If the service
        // lists A and B, and the device has A unsent, B synced and C synced, then A and C come
        // from the device and B from the service.
        const byId = new Map(items.map((run) => [run.id, run]))
        for (const run of await ofDevice()) if (isUnsent(run) || !byId.has(run.id)) byId.set(run.id, run)
        return [...byId.values()].sort(compareRuns)
      },
      async (isLate) => {
        const runs = await ofDevice()
        // With no runs on the device, an empty list is given only if `isLate` is true; otherwise
        // the answer is null.
        return runs.length > 0 || isLate ? runs.sort(compareRuns) : null
      },
    )
  }

  /**
   * The device's copy wins, so a run stored here opens without a request. The service is asked
   * only for a run that this device does not have.
   */
  get(runId: string) {
    return this.guarded(
      'get',
      async (accountId) => (await this.runs.get(accountId, runId)) ?? this.services.remote.get(runId),
    )
  }

  preview(assignmentId: string, sessionId: string) {
    return this.guarded('preview', async (accountId): Promise<WorkoutStartPreview> => {
      const { answers, assignments, remote, database, now } = this.services
      const session = { assignmentId, sessionId }
      // Stored with the answer as `toldOn`, so that an answer read back on a later day can be
      // recognized below.
      const today = localDay(now())
      const told = await answers
        .find(
          [documentKeys.preview(assignmentId, sessionId)],
          async () => ({ ...(await remote.getStartPreview(assignmentId, sessionId)), toldOn: today }),
          previewOf(session),
        )
        .catch(async (error: unknown) => {
          // An athlete who has begun a run may finish it, even if the service refuses new ones.
          if (!(await this.runs.findOpen(accountId, session))?.isBegun) throw error
          // Since `isStored` is false, this counts as a present answer below, and
          // 'supervision_unverified' is not added.
          return { value: nothingTold, isStored: false }
        })
      const { ordinal, suggestedDate, toldOn, ...answer } = told?.value ?? nothingTold
      // Warnings that were given on another day need not apply today.
      const warnings = toldOn === today ? answer.warnings : []
      const isTold = told !== null && !told.isStored
      // Without a number that has just been sent, the stored program's number is read too, and the
      // higher one counts. If a stored answer says 4 and the stored program says 6, the run gets
      // at least number 6.
      const plan = () =>
        database.perform(planWorkoutRun, {
          accountId,
          ...session,
          floor: ordinal ?? 1,
          isToldNow: isTold && ordinal !== null,
        })
      let planned = await plan()
      if (!planned && isTold) {
        // The program's page also works if the program could not be stored. A run needs the stored program, so this
        // tries again, and throws if it fails, so that the athlete learns the reason.
        const ask = () => assignments.get(assignmentId)
        await answers.renew([[documentKeys.assignment(assignmentId)], ask, readAssignmentDetails])
        planned = await plan()
      }
      // Reached if the program is not on the device and the answer was not a fresh one, or if
      // renewing still left nothing to plan from.
      if (!planned) throw new NetworkException('network_error')
      // An unfinished run keeps its id and gets no suggested date. For a new run, `create` stores
      // it under the id made here and schedules it for the present time if no date was suggested.
      return {
        ...session,
        id: planned.runId ?? crypto.randomUUID(),
        executionOrdinal: planned.ordinal,
        warnings: isTold ? warnings : [...warnings, 'supervision_unverified'],
        suggestedDate: planned.runId === null ? suggestedDate : null,
      }
    })
  }

  /**
   * Callers must use the returned id, not the one in the preview: if the session already has an
   * unfinished run, no second one is made and that run's id is returned. A missing assignment and
   * one that may not be executed both end in `ForbiddenException`.
   */
  create(preview: WorkoutStartPreview) {
    return this.guarded('create', async (accountId) => {
      const { database, now } = this.services
      const runId = await database.perform(createWorkoutRun, { accountId, preview, now: now() })
      if (runId === null) throw new ForbiddenException()
      return runId
    })
  }

  open(runId: string) {
    return this.guarded('open', async (accountId) => {
      const open = await this.runs.open(accountId, runId)
      // Only a run in progress is measured here, and only if a load cannot be calculated. A
      // planned run gets its measurements in `start`. The run is read again afterwards, because
      // `open` still holds the old values.
      if (open?.run.status !== 'inProgress' || !lacksMeasurement(open)) return open
      await this.services.database.perform(measureWorkoutRun, { accountId, runId })
      return this.runs.open(accountId, runId)
    })
  }

  start(runId: string) {
    return this.guarded('start', async (accountId) => {
      // Must come before the run starts. While it is planned, all its measurements are replaced by
      // the present ones; once it is in progress, only missing ones are added, so values from the
      // day of creation would stay.
      await this.services.database.perform(measureWorkoutRun, { accountId, runId })
      if (!(await this.runs.start(accountId, runId, this.readClocks()))) {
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
      const { guard, onResultLeft } = this.services
      // The result is stored before anything is sent, so a failed request does not lose it.
      const run = await this.runs.finish(accountId, runId, { ...result, clocks: this.readClocks() })
      // Not awaited, so the athlete gets the finished run without waiting for the network, and a
      // failure to send does not make `finish` fail.
      void guard.runBoundary(
        () =>
          this.sender.send(accountId, runId).catch((error: unknown) => {
            // The error is thrown again after the call, so that the guard also receives it, under
            // the context of `submitReport`.
            onResultLeft()
            throw error
          }),
        `${name}.submitReport`,
      )
      return run
    })
  }

  watch(runId: string) {
    return this.runs.watch(AccountContext.currentId, runId)
  }

  synchronize(runId?: string) {
    return this.guarded('synchronize', async (accountId) => {
      // Naming a run also lifts its block before sending. Without an id, only the runs already in
      // the queue are sent, one after the other.
      if (runId !== undefined) {
        await this.runs.unblock(accountId, runId)
        return this.sender.send(accountId, runId)
      }
      const errors: unknown[] = []
      for (const id of await this.runs.listQueued(accountId)) {
        // Errors are collected so that one failing run does not hold back those after it. The
        // first error is thrown once all have been tried.
        await this.sender.send(accountId, id).catch((error: unknown) => errors.push(error))
      }
      if (errors.length > 0) throw errors[0]
    })
  }

  async sendAll() {
    // Null lifts the block for the whole account rather than one run. If that fails, its result is
    // returned and nothing is sent.
    const allowed = await this.guarded('sendAll', (accountId) => this.runs.unblock(accountId, null))
    return allowed.ok ? this.synchronize() : allowed
  }

  hasUnsentResults() {
    return this.guarded('hasUnsentResults', (accountId) => this.runs.hasUnsent(accountId))
  }

  hasRetryableReports() {
    return this.guarded('hasRetryableReports', async (accountId) => {
      // Reads the same queue as `synchronize` without an id, so true means that such a call has
      // something to send.
      const queued = await this.runs.listQueued(accountId)
      return queued.length > 0
    })
  }

  /**
   * An arrow function, because the sender receives it without its object and `this` must still be
   * the repository.
   */
  private readonly readClocks = (): ClockReading => {
    const { now, countElapsed, serviceClock } = this.services
    return { device: now().getTime(), counted: countElapsed(), startId: this.startId, ...serviceClock.told }
  }

  private guarded<T>(operation: string, work: (accountId: string) => Promise<T>) {
    // The account is read inside the guarded function, so an error from reading it also becomes a
    // failed result.
    return this.services.guard.runAsync(async () => work(AccountContext.currentId), {
      context: `${name}.${operation}`,
    })
  }

  /**
   * `list` with the cursor 'service' and `listRecent` both pass null here, so they share one
   * stored document for the service's first page.
   */
  private pageOf(assignmentId: string, cursor: string | null) {
    const ask = () => this.services.remote.list(assignmentId, cursor)
    return [[documentKeys.history(assignmentId, cursor)], ask, readWorkoutRunPage] as const
  }
}

const nothingTold = readStartPreview({})

function previewOf(session: { assignmentId: string; sessionId: string }): JsonReader<StartPreviewDto> {
  return (value, name) => {
    const preview = readStartPreview(value, name)
    // Keeps an answer about another session from being used for this one.
    if (preview.assignmentId !== session.assignmentId || preview.sessionId !== session.sessionId) {
      throw new FormatException('Preview scope mismatch')
    }
    return preview
  }
}

/** As long as its result is unsent, this device knows a run better than the service does. */
const isUnsent = ({ syncStatus }: WorkoutRun) => syncStatus !== 'synced'

/**
 * True as soon as one row's load lacks a measurement.
 */
const lacksMeasurement = ({ session, basis }: OpenRun) =>
  rowsOf(session).some((row) => resolveLoad(row, basis).missing !== null)
