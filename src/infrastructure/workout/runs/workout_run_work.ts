import {
  anyText,
  integer,
  isTrue,
  looseList,
  mapOf,
  objectInEitherCase,
  orNull,
  parseJson,
  record,
} from '@/core/json/json_reader'
import { rowsOf, type WorkoutProgramSession } from '@/domain/workout/programs/program_tree'
import type { WorkoutStartPreview } from '@/domain/workout/runs/workout_run'
import type { AppDatabase } from '@/infrastructure/database/app_database'
import { defineDatabaseWork } from '@/platform/database/database_work'
import { readLoadBasis } from '../assignments/workout_assignment_dto'
import { documentKeys, WorkoutDocumentDao } from '../offline/workout_document_dao'
import { readProgramSession } from '../programs/program_tree_dto'
import { type RunMeasurements, WorkoutRunDao } from './workout_run_dao'

const readId = objectInEitherCase((field) => field('id', anyText, ''))

const readAssignment = objectInEitherCase((field, json) => ({
  canExecute: field('canExecute', isTrue),
  sessions: field('sessions', looseList(record), []),
  basis: readLoadBasis(json),
  bodyWeightMeasuredAt: field('bodyWeightMeasuredAt', (value) => value, null),
}))

/**
 * Returns the run that a session would have now: the unfinished one, or a new one with its number, which is at least
 * `floor`. Returns null if the program is not on this device. The number in the stored program is read only if the
 * service has not just sent one, because a program of a year takes long to parse.
 */
export const planWorkoutRun = defineDatabaseWork(
  'planWorkoutRun',
  async (
    database: AppDatabase,
    {
      accountId,
      floor,
      isToldNow,
      ...session
    }: { accountId: string; assignmentId: string; sessionId: string; floor: number; isToldNow: boolean },
  ): Promise<{ runId: string | null; ordinal: number } | null> => {
    const runs = new WorkoutRunDao(database)
    const open = await runs.findOpen(accountId, session)
    if (open) return open
    const stored = await database.first<{ ordinals: string | null }>(
      `SELECT CASE WHEN ? THEN NULL ELSE json_extract(value,'$.nextOrdinals') END AS ordinals
       FROM workout_local_documents WHERE account_id=? AND document_key=?`,
      [isToldNow, accountId, documentKeys.assignment(session.assignmentId)],
    )
    if (!stored) return null
    const told = stored.ordinals ? parseJson(stored.ordinals, orNull(mapOf(integer))) : null
    const least = Math.max(floor, told?.[session.sessionId] ?? 1)
    return { runId: null, ordinal: await runs.nextOrdinal(accountId, session, least) }
  },
)

/** Returns the measurements from which the loads of a session are calculated, as they are stored with its run. */
function measurementsFor(
  session: WorkoutProgramSession,
  { basis: { bodyWeightKg, oneRepMaxes }, bodyWeightMeasuredAt }: ReturnType<typeof readAssignment>,
): RunMeasurements {
  const movements = rowsOf(session)
    .filter(({ loadType }) => loadType === 'percentage1rm' || loadType === 'bodyweight_percentage')
    .map(({ movementId }) => movementId)
  return {
    oneRepMaxesSnapshot: Object.fromEntries(
      movements.flatMap((id) => (oneRepMaxes.has(id) ? [[id, oneRepMaxes.get(id)]] : [])),
    ),
    bodyWeightSnapshotKg: bodyWeightKg,
    bodyWeightSnapshotMeasuredAt: bodyWeightMeasuredAt,
  }
}

/** Stores the present measurements with a new run. Once it has begun, only adds missing ones. */
export const measureWorkoutRun = defineDatabaseWork(
  'measureWorkoutRun',
  async (
    database: AppDatabase,
    { accountId, runId }: { accountId: string; runId: string },
  ): Promise<void> => {
    const runs = new WorkoutRunDao(database)
    const open = await runs.open(accountId, runId)
    const key = open && documentKeys.assignment(open.run.assignmentId)
    const stored = key && (await new WorkoutDocumentDao(database).get(accountId, key))
    if (!stored) return
    const present = measurementsFor(open.session, readAssignment(stored))
    const { oneRepMaxesSnapshot, ...bodyWeight } = present
    const { basis, run } = open
    if (run.status === 'planned' || !basis) return runs.measure(accountId, runId, present)
    await runs.measure(accountId, runId, {
      oneRepMaxesSnapshot: { ...oneRepMaxesSnapshot, ...Object.fromEntries(basis.oneRepMaxes) },
      ...(basis.bodyWeightKg === null && bodyWeight),
    })
  },
)

/**
 * Creates a run of the previewed session from the stored assignment. Returns its id, or that of the session's
 * unfinished run if there is one; null if the assignment is not stored, or if the user may not do the session. The run
 * gets a copy of its session, so that its page need not parse a program of a year.
 */
export const createWorkoutRun = defineDatabaseWork(
  'createWorkoutRun',
  async (
    database: AppDatabase,
    { accountId, preview, now }: { accountId: string; preview: WorkoutStartPreview; now: Date },
  ): Promise<string | null> => {
    const { assignmentId, sessionId } = preview
    const runs = new WorkoutRunDao(database)
    const documents = new WorkoutDocumentDao(database)
    const open = await runs.findOpen(accountId, preview)
    if (open) return open.runId

    const stored = await documents.get(accountId, documentKeys.assignment(assignmentId))
    const assignment = stored && readAssignment(stored)
    if (!assignment?.canExecute) return null
    const found = assignment.sessions.find((json) => readId(json) === sessionId)
    if (!found) throw new Error('Workout preview does not match the assigned session')

    const { oneRepMaxesSnapshot, ...bodyWeight } = measurementsFor(readProgramSession(found), assignment)
    const state = {
      id: preview.id,
      assignmentId,
      assignedWorkoutSessionId: sessionId,
      executionOrdinal: await runs.nextOrdinal(accountId, preview, preview.executionOrdinal),
      scheduledDate: (preview.suggestedDate ?? now).toISOString(),
      status: 'Planned',
      completedStages: 0,
      recordedByUserId: accountId,
      oneRepMaxesSnapshotCaptured: true,
      oneRepMaxesSnapshot,
      bodyWeightSnapshotCaptured: true,
      ...bodyWeight,
    }
    await database.insert('workout_runs', {
      account_id: accountId,
      session_id: preview.id,
      assignment_id: assignmentId,
      state: JSON.stringify(state),
    })
    await documents.save(accountId, documentKeys.runSession(preview.id), found)
    return preview.id
  },
)
