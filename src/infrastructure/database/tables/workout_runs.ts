import type { Filled, Row, RowChanges, Table } from '@/platform/database/table'

/** The upload status of a run's report. */
export type WorkoutRunSyncStatus = 'local' | 'pending' | 'syncing' | 'synced' | 'blocked'

/** One execution of an assigned workout session. */
export interface WorkoutRuns {
  account_id: string
  session_id: string
  assignment_id: string
  /** Always a JSON object, because the indexes below read its members. */
  state: string
  /** The result that still has to be sent, as JSON. */
  report: string | null
  sync_status: Filled<WorkoutRunSyncStatus>
  /** The error code of the last attempt to send the report. */
  failure: string | null
  /** The athlete's current position in an unfinished run. */
  position: string | null
}

export type WorkoutRunRow = Row<WorkoutRuns>
export type WorkoutRunChanges = RowChanges<WorkoutRuns>

export const workoutRuns: Table<WorkoutRuns> = {
  create: [
    `CREATE TABLE IF NOT EXISTS "workout_runs" (
      "account_id" TEXT NOT NULL,
      "session_id" TEXT NOT NULL,
      "assignment_id" TEXT NOT NULL,
      "state" TEXT NOT NULL,
      "report" TEXT NULL,
      "sync_status" TEXT NOT NULL DEFAULT 'local',
      "failure" TEXT NULL,
      "position" TEXT NULL,
      PRIMARY KEY ("account_id", "session_id")
    )`,
    'CREATE INDEX idx_workout_reports ON workout_runs (account_id, sync_status)',
    // Allows only one unfinished run of an assigned session.
    `CREATE UNIQUE INDEX idx_workout_active_run ON workout_runs (account_id, assignment_id, json_extract(state, '$.assignedWorkoutSessionId')) WHERE json_extract(state, '$.status') IN ('Planned', 'InProgress')`,
    `CREATE UNIQUE INDEX idx_workout_run_ordinal ON workout_runs (account_id, assignment_id, json_extract(state, '$.assignedWorkoutSessionId'), json_extract(state, '$.executionOrdinal'))`,
  ],
}
