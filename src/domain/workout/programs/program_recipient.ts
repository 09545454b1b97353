import type { WorkoutAssignmentStatus } from '../assignments/workout_assignment'

/** Somebody to whom a program was assigned. */
export interface ProgramRecipient {
  readonly assignmentId: string
  readonly athleteId: string
  readonly status: WorkoutAssignmentStatus
  /** What the athlete pays for the program, in toman. */
  readonly amount: number | null
  readonly isSelfAssigned: boolean
}
