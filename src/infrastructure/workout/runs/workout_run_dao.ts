import type { Observable } from 'rxjs'
import { FormatException } from '@/core/exceptions/format_exception'
import { type JsonRecord, mapOf, number, object, parseJson, record, text } from '@/core/json/json_reader'
import { type ClockReading, settleTimes } from '@/domain/workout/runs/run_times'
import type { OpenRun, ReportStatus, RunOnDevice, WorkoutRun } from '@/domain/workout/runs/workout_run'
import type { AppDatabase } from '@/infrastructure/database/app_database'
import type { WorkoutRunChanges, WorkoutRunRow } from '@/infrastructure/database/tables/workout_runs'
import type { Flag } from '@/platform/database/table'
import { documentKeys, WorkoutDocumentDao } from '../offline/workout_document_dao'
import { readProgramSession } from '../programs/program_tree_dto'
import { readWorkoutRun } from './workout_run_dto'

interface SessionKey {
  readonly assignmentId: string
  /** The session of the assigned program. */
  readonly sessionId: string
}

/** The athlete's measurements as they are stored with a run. */
export interface RunMeasurements {
  readonly oneRepMaxesSnapshot: Readonly<Record<string, number | undefined>>
  readonly bodyWeightSnapshotKg: number | null
  readonly bodyWeightSnapshotMeasuredAt: unknown
}

// These expressions have to be the same as in the table's indexes. Otherwise SQLite does not use the indexes.
const ofSession = `account_id=? AND assignment_id=? AND json_extract(state,'$.assignedWorkoutSessionId')=?`
const isOpen = `json_extract(state,'$.status') IN ('Planned','InProgress')`

/** Stores runs until the service has their results, and after that the last 100 of each assignment. */
export class WorkoutRunDao {
  private readonly documents: WorkoutDocumentDao

  constructor(private readonly database: AppDatabase) {
    this.documents = new WorkoutDocumentDao(database)
  }

  async get(accountId: string, runId: string): Promise<WorkoutRun | null> {
    const row = await this.row(accountId, runId)
    return row && runOf(row)
  }

  watch(accountId: string, runId: string): Observable<RunOnDevice | null> {
    return this.database.watch(['workout_runs'], async () => {
      const row = await this.row(accountId, runId)
      return row && { run: runOf(row), position: row.position }
    })
  }

  async listOfAssignment(accountId: string, assignmentId: string): Promise<WorkoutRun[]> {
    const rows = await this.database.all<WorkoutRunRow>(
      'SELECT * FROM workout_runs WHERE account_id=? AND assignment_id=?',
      [accountId, assignmentId],
    )
    return rows.map(runOf)
  }

  /** Returns the session's only unfinished run. `ordinal`: its number among all runs of the session. */
  async findOpen(
    accountId: string,
    { assignmentId, sessionId }: SessionKey,
  ): Promise<{ runId: string; ordinal: number; isBegun: Flag } | null> {
    return this.database.first(
      `SELECT session_id AS runId, json_extract(state,'$.executionOrdinal') AS ordinal,
         json_extract(state,'$.status')='InProgress' AS isBegun
       FROM workout_runs WHERE ${ofSession} AND ${isOpen}`,
      [accountId, assignmentId, sessionId],
    )
  }

  /**
   * Returns how far the session was done here on a day, or is being done now; null if it was not done here. An unsent
   * result from the future counts as well, because the device's date was wrong until a moment ago.
   */
  async statusOn(
    accountId: string,
    { assignmentId, sessionId }: SessionKey,
    day: Date,
  ): Promise<'InProgress' | 'Incomplete' | 'Completed' | null> {
    const [first, end] = [0, 1].map((days) =>
      new Date(day.getFullYear(), day.getMonth(), day.getDate() + days).toISOString(),
    )
    const run = await this.database.first<{ status: 'InProgress' | 'Incomplete' | 'Completed' }>(
      `SELECT json_extract(state,'$.status') AS status FROM workout_runs
       WHERE ${ofSession} AND (json_extract(state,'$.status')='InProgress' OR
         julianday(json_extract(state,'$.completedAtUtc')) BETWEEN julianday(?) AND julianday(?) OR
         report IS NOT NULL AND julianday(json_extract(state,'$.completedAtUtc'))>julianday('now'))
       ORDER BY json_extract(state,'$.status')='InProgress' DESC, rowid DESC`,
      [accountId, assignmentId, sessionId, String(first), String(end)],
    )
    return run?.status ?? null
  }

  /** Returns the number of the next run of a session: at least `floor`, because there may be runs on other devices. */
  async nextOrdinal(
    accountId: string,
    { assignmentId, sessionId }: SessionKey,
    floor: number,
  ): Promise<number> {
    const last = await this.database.first<{ ordinal: number | null }>(
      `SELECT max(json_extract(state,'$.executionOrdinal')) AS ordinal FROM workout_runs WHERE ${ofSession}`,
      [accountId, assignmentId, sessionId],
    )
    return Math.max((last?.ordinal ?? 0) + 1, floor)
  }

  /** Returns what is needed to continue a run; null if it is finished or not on this device. */
  async open(accountId: string, runId: string): Promise<OpenRun | null> {
    const row = await this.row(accountId, runId)
    const session = row && (await this.documents.get(accountId, documentKeys.runSession(runId)))
    return (
      session && {
        run: runOf(row),
        session: readProgramSession(session),
        basis: parseJson(row.state, readBasis),
        position: row.position,
      }
    )
  }

  /** Stores measurements with the run. Its loads are calculated from them. */
  async measure(accountId: string, runId: string, measurements: Partial<RunMeasurements>): Promise<void> {
    await this.database.transaction(async () => {
      const row = await this.row(accountId, runId)
      if (!row) return
      const state = { ...parseJson(row.state, record), ...measurements }
      await this.change(accountId, runId, { state: JSON.stringify(state) })
    })
  }

  /** Begins a run, or lets it continue. Returns false if it is finished or not on this device. */
  async start(accountId: string, runId: string, clocks: ClockReading): Promise<boolean> {
    const { changes } = await this.database.run(
      `UPDATE workout_runs SET state=CASE json_extract(state,'$.status') WHEN 'Planned'
         THEN json_set(state,'$.status','InProgress','$.startedAtUtc',?,'$.startClocks',json(?)) ELSE state END
       WHERE account_id=? AND session_id=? AND ${isOpen}`,
      [new Date(clocks.device).toISOString(), JSON.stringify(clocks), accountId, runId],
    )
    return changes > 0
  }

  /**
   * Confirms the stage after the first `completed` ones and stores the new position, in one statement. Returns false if
   * the run has another number of finished stages, or is not in progress.
   */
  async advance(accountId: string, runId: string, completed: number, position: string): Promise<boolean> {
    const { changes } = await this.database.run(
      `UPDATE workout_runs SET state=json_set(state,'$.completedStages',?+1), position=?
       WHERE account_id=? AND session_id=? AND json_extract(state,'$.status')='InProgress'
         AND json_extract(state,'$.completedStages')=?`,
      [completed, position, accountId, runId, completed],
    )
    return changes > 0
  }

  /** Does nothing if the run is finished. */
  async savePosition(accountId: string, runId: string, position: string): Promise<void> {
    await this.database.run(
      `UPDATE workout_runs SET position=? WHERE account_id=? AND session_id=? AND ${isOpen}`,
      [position, accountId, runId],
    )
  }

  /** Finishes a run and queues its result. A run that is finished already stays as it is. */
  finish(
    accountId: string,
    runId: string,
    { totalStages, notes, clocks }: { totalStages: number; notes: string; clocks: ClockReading },
  ): Promise<WorkoutRun> {
    return this.database.transaction(async () => {
      const row = await this.row(accountId, runId)
      if (!row) throw new Error('Unknown workout run')
      const run = runOf(row)
      if (run.status === 'completed' || run.status === 'incomplete') return run
      if (run.status !== 'inProgress') throw new Error('Run is not active')
      const { completedStages, startedAtUtc } = run
      if (totalStages < 1 || completedStages > totalStages) throw new Error('Invalid progress')
      const trimmedNotes = notes.trim() || null
      if (trimmedNotes && trimmedNotes.length > 1000) throw new RangeError('Notes are too long')
      // If the clock was set back meanwhile, the end could lie before the start.
      const end = new Date(Math.max(clocks.device, startedAtUtc?.getTime() ?? 0))
      const report = {
        completedStages,
        totalStages,
        startedAtUtc: startedAtUtc?.toISOString() ?? null,
        completedAtUtc: end.toISOString(),
        notes: trimmedNotes,
      }
      const status = completedStages === totalStages ? 'Completed' : 'Incomplete'
      const state = { ...parseJson(row.state, record), ...report, status, endClocks: clocks }
      await this.documents.delete(accountId, documentKeys.runSession(runId))
      return this.change(accountId, runId, {
        state: JSON.stringify(state),
        report: JSON.stringify(report),
        sync_status: 'pending',
        failure: null,
      })
    })
  }

  /**
   * Returns the result to be sent, with times by the service's clock. They stay the same until `forgetTimes`: the
   * service may have the result already, although no answer has come, and accepts it again only unchanged.
   */
  settleReport(accountId: string, runId: string, now: ClockReading): Promise<JsonRecord> {
    return this.database.transaction(async () => {
      const row = await this.row(accountId, runId)
      if (!row?.report) throw new Error('There is no report')
      const state = parseJson(row.state, record)
      const report = parseJson(row.report, record)
      if (state.hasServiceTimes) return report
      const [start, end] = [readClocks(state.startClocks), readClocks(state.endClocks)]
      const { startedAt, completedAt } = settleTimes({ start, end }, now)
      const times = { startedAtUtc: startedAt.toISOString(), completedAtUtc: completedAt.toISOString() }
      await this.change(accountId, runId, {
        state: JSON.stringify({ ...state, ...times, hasServiceTimes: true }),
        report: JSON.stringify({ ...report, ...times }),
      })
      return { ...report, ...times }
    })
  }

  /** Called when the service has refused the result, perhaps for its times. The next attempt calculates them anew. */
  async forgetTimes(accountId: string, runId: string): Promise<void> {
    await this.database.run(
      `UPDATE workout_runs SET state=json_remove(state,'$.hasServiceTimes') WHERE account_id=? AND session_id=?`,
      [accountId, runId],
    )
  }

  /** Returns up to 100 runs whose results can be sent automatically, the oldest first. */
  async listQueued(accountId: string): Promise<string[]> {
    const rows = await this.database.all<{ session_id: string }>(
      `SELECT session_id FROM workout_runs
       WHERE account_id=? AND sync_status IN ('pending','syncing') AND report IS NOT NULL ORDER BY rowid LIMIT 100`,
      [accountId],
    )
    return rows.map((row) => row.session_id)
  }

  /** Whether there are any unsent results, including refused ones. */
  async hasUnsent(accountId: string): Promise<boolean> {
    const found = await this.database.first(
      `SELECT 1 FROM workout_runs WHERE account_id=? AND sync_status<>'synced' AND report IS NOT NULL LIMIT 1`,
      [accountId],
    )
    return found !== null
  }

  /** Stores the state of sending a result. Does nothing if the service has accepted the result meanwhile. */
  async mark(
    accountId: string,
    runId: string,
    status: ReportStatus,
    failure: string | null = null,
  ): Promise<void> {
    await this.database.run(
      `UPDATE workout_runs SET sync_status=?, failure=?
       WHERE account_id=? AND session_id=? AND report IS NOT NULL`,
      [status, failure, accountId, runId],
    )
  }

  /** Lets a refused result be sent again; without an id, all refused results. */
  async unblock(accountId: string, runId: string | null): Promise<void> {
    await this.database.run(
      `UPDATE workout_runs SET sync_status='pending', failure=NULL
       WHERE account_id=? AND session_id=coalesce(?,session_id) AND sync_status='blocked'`,
      [accountId, runId],
    )
  }

  /** Called when the service has accepted the result. Replaces the stored run with the service's answer. */
  async acknowledge(accountId: string, runId: string, answer: JsonRecord): Promise<void> {
    if (answer.id !== runId) throw new FormatException('Report acknowledgement mismatch')
    await this.database.transaction(async () => {
      await this.freeOrdinal(accountId, readWorkoutRun(answer), Number(answer.executionOrdinal))
      const run = await this.change(accountId, runId, {
        state: JSON.stringify(answer),
        report: null,
        sync_status: 'synced',
        failure: null,
        position: null,
      })
      await this.database.run(
        `DELETE FROM workout_runs WHERE rowid IN (
           SELECT rowid FROM workout_runs WHERE account_id=? AND assignment_id=? AND sync_status='synced'
             AND report IS NULL ORDER BY rowid DESC LIMIT -1 OFFSET 100)`,
        [accountId, run.assignmentId],
      )
    })
  }

  /**
   * Devices number their runs independently. If another run has the number of this one, that other run gets a new
   * number.
   */
  private async freeOrdinal(accountId: string, run: WorkoutRun, ordinal: number): Promise<void> {
    const { id, assignmentId, assignedWorkoutSessionId: sessionId } = run
    const next = await this.nextOrdinal(accountId, { assignmentId, sessionId }, ordinal + 1)
    await this.database.run(
      `UPDATE workout_runs SET state=json_set(state,'$.executionOrdinal',?)
       WHERE ${ofSession} AND json_extract(state,'$.executionOrdinal')=? AND session_id<>?`,
      [next, accountId, assignmentId, sessionId, ordinal, id],
    )
  }

  private row(accountId: string, runId: string): Promise<WorkoutRunRow | null> {
    return this.database.first('SELECT * FROM workout_runs WHERE account_id=? AND session_id=?', [
      accountId,
      runId,
    ])
  }

  private async change(accountId: string, runId: string, changes: WorkoutRunChanges): Promise<WorkoutRun> {
    const key = { account_id: accountId, session_id: runId }
    const row = await this.database.update('workout_runs', key, changes)
    if (!row) throw new Error('Unknown workout run')
    return runOf(row)
  }
}

const readClocks = object<ClockReading>((field) => ({
  device: field('device', number),
  counted: field('counted', number),
  startId: field('startId', text),
  ahead: field('ahead', number),
  toldAt: field('toldAt', number),
}))

const readBasis = object((field) => ({
  bodyWeightKg: field('bodyWeightSnapshotKg', number, null),
  oneRepMaxes: new Map(Object.entries(field('oneRepMaxesSnapshot', mapOf(number), {}))),
}))

function runOf(row: WorkoutRunRow): WorkoutRun {
  return { ...parseJson(row.state, readWorkoutRun), syncStatus: row.sync_status, syncFailure: row.failure }
}
