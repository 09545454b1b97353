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
  /** In the service's words. */
  readonly status: string | null
  readonly includeArchived: boolean
  readonly includeHistory: boolean
  /** Without those that athletes have given themselves. */
  readonly excludeSelfAssigned: boolean
}

/** Programs that were given to athletes. Lists and opened assignments are there without a network too. */
export abstract class WorkoutAssignmentRepository {
  abstract list(filter: AssignmentFilter, cursor: string | null): Promise<Result<Page<WorkoutAssignment>>>
  abstract get(assignmentId: string): Promise<Result<WorkoutAssignmentDetails>>
  abstract getProgress(assignmentId: string): Promise<Result<WorkoutAssignmentProgress>>
  /** Answers the new status. */
  abstract cancel(assignmentId: string, reason: string): Promise<Result<WorkoutAssignmentStatus>>
  abstract setArchived(assignmentId: string, isArchived: boolean): Promise<Result<void>>

  /** Answers the assignment's id. */
  abstract create(assignment: NewAssignment): Promise<Result<string>>
  abstract getSchedule(programId: string, startDate: Date): Promise<Result<AssignmentSchedule>>
  abstract getPricing(): Promise<Result<WorkoutPricing>>
}
