import type { ReactNode } from 'react'
import type { WorkoutAssignmentStatus } from '@/domain/workout/assignments/workout_assignment'
import type { WorkoutAthlete } from '@/domain/workout/athletes/workout_athlete'
import type { UserWorkspace } from '@/domain/workspace/user_workspace'

interface InWorkspace {
  accountId: string
  workspace: UserWorkspace
}

/** The pages on which a coach writes programs and follows athletes. */
export abstract class CoachingRouteBuilder {
  /** `isAssignable`: leaves out saved programs that cannot be assigned to athletes. */
  abstract buildPrograms(of: InWorkspace & { isAssignable?: boolean }): ReactNode
  /** Closes with the id of the saved program. If `programId` is null, the coach writes a new program. */
  abstract buildEditor(of: InWorkspace & { programId: string | null }): ReactNode
  abstract buildMovements(of: InWorkspace): ReactNode
  abstract buildAthletes(of: InWorkspace): ReactNode
  abstract buildAthlete(of: InWorkspace & { athlete: WorkoutAthlete }): ReactNode
  /** Closes with the chosen `WorkoutAthlete`, or without a result. */
  abstract buildAthletePicker(of: { accountId: string; categoryId: string }): ReactNode
  /** `status`: the filter with which the list opens. */
  abstract buildAssignments(
    of: InWorkspace & { athleteId?: string; status?: WorkoutAssignmentStatus },
  ): ReactNode
  /** `sessionId`: a session to highlight and show first. */
  abstract buildAssignment(of: InWorkspace & { assignmentId: string; sessionId?: string }): ReactNode
  /** Closes with true if a program was assigned. */
  abstract buildNewAssignment(of: InWorkspace & { athleteId?: string; programId?: string }): ReactNode
}
