import type { LoadBasis } from '../programs/prescription'
import type { WorkoutProgramSession } from '../programs/program_tree'

export type WorkoutSessionStatus =
  'planned' | 'inProgress' | 'completed' | 'skipped' | 'incomplete' | 'unknown'

/**
 * How far the result of a run has come: `local` means that there is none yet, and `pending` and `syncing` results are
 * sent automatically. `blocked` ones were refused by the service. They are sent again if the user asks for it, or has
 * paid.
 */
export type ReportStatus = 'local' | 'pending' | 'syncing' | 'synced' | 'blocked'

/** One execution of a session of an assigned program, as this device or the service knows it. */
export interface WorkoutRun {
  readonly id: string
  readonly assignmentId: string
  /** The session of the assigned program that the run executes. */
  readonly assignedWorkoutSessionId: string
  readonly status: WorkoutSessionStatus
  readonly scheduledDate: Date | null
  /** The date that the program suggests for the session. */
  readonly suggestedDate: Date | null
  readonly startedAtUtc: Date | null
  readonly completedAtUtc: Date | null
  readonly completedStages: number
  /** 0 until the run is finished. */
  readonly totalStages: number
  readonly notes: string | null
  readonly recordedByUserId: string | null
  /** Whether the run was done in addition to the schedule. */
  readonly isExtra: boolean
  readonly targetOrdinal: number | null
  readonly syncStatus: ReportStatus
  /** The code of the last failure to send the run's result. */
  readonly syncFailure: string | null
}

/** A run that is stored on this device. */
export interface RunOnDevice {
  readonly run: WorkoutRun
  /** The athlete's last position, as the text that `storePosition` returns; null if there is none. */
  readonly position: string | null
}

/** A run that can be continued on this device. The first `run.completedStages` stages of its plan are done. */
export interface OpenRun extends RunOnDevice {
  readonly session: WorkoutProgramSession
  /**
   * The athlete's measurements from the start of the run, with missing ones added later. Null if there is no athlete,
   * as in a demonstration.
   */
  readonly basis: LoadBasis | null
}

/** What is known before a run starts. */
export interface WorkoutStartPreview {
  /** The id of the new run, or of the unfinished one that will be continued. */
  readonly id: string
  readonly assignmentId: string
  readonly sessionId: string
  /** Which execution of the session this run is, counted from 1. */
  readonly executionOrdinal: number
  readonly warnings: readonly string[]
  readonly suggestedDate: Date | null
}

/** Newest first. An unfinished run counts as newer than all others. */
export const compareRuns = (one: WorkoutRun, other: WorkoutRun): number => timeOf(other) - timeOf(one)

function timeOf({ completedAtUtc, startedAtUtc, scheduledDate, status }: WorkoutRun): number {
  if (status === 'planned' || status === 'inProgress') return Number.MAX_VALUE
  return (completedAtUtc ?? startedAtUtc ?? scheduledDate)?.getTime() ?? 0
}
