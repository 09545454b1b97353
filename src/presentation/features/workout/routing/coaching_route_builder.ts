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
  /** `isAssignable`: only those that athletes can be given. */
  abstract buildPrograms(of: InWorkspace & { isAssignable?: boolean }): ReactNode
  /** Answers the program's id once it is saved. Without one, a new program begins. */
  abstract buildEditor(of: InWorkspace & { programId: string | null }): ReactNode
  abstract buildMovements(of: InWorkspace): ReactNode
  abstract buildAthletes(of: InWorkspace): ReactNode
  abstract buildAthlete(of: InWorkspace & { athlete: WorkoutAthlete }): ReactNode
  /** Answers the chosen `WorkoutAthlete`, or nothing. */
  abstract buildAthletePicker(of: { accountId: string; categoryId: string }): ReactNode
  /** With a status, those that have it are shown at first. */
  abstract buildAssignments(
    of: InWorkspace & { athleteId?: string; status?: WorkoutAssignmentStatus },
  ): ReactNode
  /** `sessionId`: the session that the coach comes for. */
  abstract buildAssignment(of: InWorkspace & { assignmentId: string; sessionId?: string }): ReactNode
  /** Answers true when a program was assigned. */
  abstract buildNewAssignment(of: InWorkspace & { athleteId?: string; programId?: string }): ReactNode
}
