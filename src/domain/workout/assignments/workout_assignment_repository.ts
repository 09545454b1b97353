import type { Result } from '@/core/errors/result'
import type { Page } from '@/core/json/page'
import type { AssignmentSchedule, NewAssignment, WorkoutPricing } from './new_assignment'
import type {
  WorkoutAssignment,
  WorkoutAssignmentDetails,
  WorkoutAssignmentProgress,
  WorkoutAssignmentStatus,
} from './workout_assignment'

export interface AssignmentFilter {
  readonly categoryId: string
  /** Null for all athletes of a coach. */
  readonly athleteId: string | null
  /** A `WorkoutAssignmentStatus`. If it is null, `includeHistory` decides whether past assignments are listed, too. */
  readonly status: string | null
  readonly includeArchived: boolean
  readonly includeHistory: boolean
  /** Leaves out programs that athletes have assigned to themselves. */
  readonly excludeSelfAssigned: boolean
}

/** Programs that were assigned to athletes. Lists and assignments that were loaded before also work offline. */
export abstract class WorkoutAssignmentRepository {
  abstract list(filter: AssignmentFilter, cursor: string | null): Promise<Result<Page<WorkoutAssignment>>>
  abstract get(assignmentId: string): Promise<Result<WorkoutAssignmentDetails>>
  abstract getProgress(assignmentId: string): Promise<Result<WorkoutAssignmentProgress>>
  /** Returns the new status. */
  abstract cancel(assignmentId: string, reason: string): Promise<Result<WorkoutAssignmentStatus>>
  abstract setArchived(assignmentId: string, isArchived: boolean): Promise<Result<void>>

  /** Returns the id of the new assignment. */
  abstract create(assignment: NewAssignment): Promise<Result<string>>
  abstract getSchedule(programId: string, startDate: Date): Promise<Result<AssignmentSchedule>>
  abstract getPricing(): Promise<Result<WorkoutPricing>>
}
