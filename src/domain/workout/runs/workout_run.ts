import type { LoadBasis } from '../programs/prescription'
import type { WorkoutProgramSession } from '../programs/program_tree'

export type WorkoutSessionStatus =
  'planned' | 'inProgress' | 'completed' | 'skipped' | 'incomplete' | 'unknown'

/**
 * How far the result of a run has come: `local` has none yet, `pending` and `syncing` go by themselves, `blocked` was
 * refused by the service and waits for the user.
 */
export type ReportStatus = 'local' | 'pending' | 'syncing' | 'synced' | 'blocked'

/** One execution of a session of an assigned program, on this device or as the service tells it. */
export interface WorkoutRun {
  readonly id: string
  readonly assignmentId: string
  /** The session of the assigned program that it executes. */
  readonly assignedWorkoutSessionId: string
  readonly status: WorkoutSessionStatus
  readonly scheduledDate: Date | null
  /** When the program would have had it. */
  readonly suggestedDate: Date | null
  readonly startedAtUtc: Date | null
  readonly completedAtUtc: Date | null
  readonly completedStages: number
  /** 0 while it is not finished. */
  readonly totalStages: number
  readonly notes: string | null
  readonly recordedByUserId: string | null
  /** Outside the schedule. */
  readonly isExtra: boolean
  readonly targetOrdinal: number | null
  readonly syncStatus: ReportStatus
  /** The code of the last failure to send its result. */
  readonly syncFailure: string | null
}

/** A run as this device keeps it. */
export interface RunOnDevice {
  readonly run: WorkoutRun
  /** Where the athlete stood last: see `run_position.ts`. */
  readonly position: string | null
}

/** A run that can go on here: the first `run.completedStages` stages of its session's plan are done. */
export interface OpenRun extends RunOnDevice {
  readonly session: WorkoutProgramSession
  /** The athlete's measurements as they were when it began; null for a run of nobody. */
  readonly basis: LoadBasis | null
}

/** What is known before a run starts. */
export interface WorkoutStartPreview {
  /** The id that the run will have, or that of the run which goes on. */
  readonly id: string
  readonly assignmentId: string
  readonly sessionId: string
  /** How many times the session will have been done with this run. */
  readonly executionOrdinal: number
  readonly warnings: readonly string[]
  readonly suggestedDate: Date | null
}

/** Newest first. An unfinished run is newer than all others. */
export const compareRuns = (one: WorkoutRun, other: WorkoutRun): number => timeOf(other) - timeOf(one)

function timeOf({ completedAtUtc, startedAtUtc, scheduledDate, status }: WorkoutRun): number {
  if (status === 'planned' || status === 'inProgress') return Number.MAX_VALUE
  return (completedAtUtc ?? startedAtUtc ?? scheduledDate)?.getTime() ?? 0
}
