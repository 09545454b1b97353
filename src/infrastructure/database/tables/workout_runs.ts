import type { Filled, Row, RowChanges, Table } from '@/platform/database/table'

/** How far the report of a run has come on its way to the server. */
export type WorkoutRunSyncStatus = 'local' | 'pending' | 'syncing' | 'synced' | 'blocked'

/** One execution of an assigned workout session. */
export interface WorkoutRuns {
  account_id: string
  session_id: string
  assignment_id: string
  /** Always a JSON object: the indexes below look into it. */
  state: string
  /** The result that waits to be sent, as JSON. */
  report: string | null
  sync_status: Filled<WorkoutRunSyncStatus>
  /** The error code of the last attempt to send it. */
  failure: string | null
  /** Where the athlete stands in a run that goes on. */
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
    // At most one run of an assigned session goes on at a time.
    `CREATE UNIQUE INDEX idx_workout_active_run ON workout_runs (account_id, assignment_id, json_extract(state, '$.assignedWorkoutSessionId')) WHERE json_extract(state, '$.status') IN ('Planned', 'InProgress')`,
    `CREATE UNIQUE INDEX idx_workout_run_ordinal ON workout_runs (account_id, assignment_id, json_extract(state, '$.assignedWorkoutSessionId'), json_extract(state, '$.executionOrdinal'))`,
  ],
}
