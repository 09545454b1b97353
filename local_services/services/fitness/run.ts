import type { State } from '../../frame/state.ts'

/** One training of a session, as it was reported. */
export interface Run {
  id: string
  assignmentId: string
  assignedWorkoutSessionId: string
  /** 1 for the first time that this session was trained. */
  executionOrdinal: number
  status: 'Completed' | 'Incomplete'
  scheduledDate: string | null
  startedAtUtc: string
  completedAtUtc: string
  notes: string | null
  recordedByUserId: string
  completedStages: number
  totalStages: number
  /** Whether the session was trained more often than planned. */
  isExtra: boolean
  targetOrdinal: number | null
}

export const runsIn = (state: State) => state.table<Run>('workout_runs')

/** Newest first. */
export const runsOf = (state: State, assignmentId: string): Run[] =>
  [...runsIn(state).values()]
    .filter((run) => run.assignmentId === assignmentId)
    .toSorted((one, other) => other.completedAtUtc.localeCompare(one.completedAtUtc))
