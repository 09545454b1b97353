import type { ReactNode } from 'react'
import type { UserWorkspace } from '@/domain/workspace/user_workspace'

interface InWorkspace {
  accountId: string
  workspace: UserWorkspace
}

/** The pages on which a coach writes programs and follows athletes. */
export abstract class CoachingRouteBuilder {
  abstract buildPrograms(of: InWorkspace): ReactNode
  /** Answers the program's id once it is saved. Without one, a new program begins. */
  abstract buildEditor(of: InWorkspace & { programId: string | null }): ReactNode
  abstract buildMovements(of: InWorkspace): ReactNode
  abstract buildAthletes(of: InWorkspace): ReactNode
  abstract buildAthlete(of: InWorkspace & { athleteId: string }): ReactNode
  /** A sheet. Answers the chosen athlete, or nothing. */
  abstract buildAthletePicker(of: InWorkspace): ReactNode
  abstract buildAssignments(of: InWorkspace & { athleteId?: string }): ReactNode
  abstract buildAssignment(of: InWorkspace & { assignmentId: string }): ReactNode
  /** Answers true when a program was assigned. */
  abstract buildNewAssignment(of: InWorkspace & { athleteId?: string; programId?: string }): ReactNode
}
