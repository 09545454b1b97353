import type { Result } from '@/core/errors/result'
import type { Page } from '@/core/json/page'
import type { ProgramRecipient } from './program_recipient'
import type { ProgramContent, WorkoutProgram } from './workout_program'

export interface ProgramFilter {
  readonly categoryId: string
  readonly query: string
  readonly isArchived: boolean
  /** Leaves out programs that cannot be assigned to athletes, such as drafts. */
  readonly isAssignable: boolean
}

/**
 * The program and the version on which a change is based. The service refuses the change if this version is outdated.
 */
export type ReadProgram = Pick<WorkoutProgram, 'id' | 'version'>

/** The draft from which a new program is created. */
export interface SentDraft {
  readonly id: string
  /** The draft was restored after an interruption. If it was saved before, the saved program is not overwritten. */
  readonly isRestored: boolean
  /**
   * The saved program from which the draft was made, or null. If the answer is lost, the new program is searched for by
   * its content, and this one, which may have the same content, must be left out.
   */
  readonly originalId: string | null
}

/** A coach's library of programs. `list` returns them without their sessions. */
export abstract class WorkoutProgramRepository {
  abstract list(filter: ProgramFilter, cursor: string | null): Promise<Result<Page<WorkoutProgram>>>
  abstract get(programId: string): Promise<Result<WorkoutProgram>>
  /** Saves a new program and publishes it, as `update` does. Sending the same draft again creates no second one. */
  abstract create(
    categoryId: string,
    content: ProgramContent,
    draft: SentDraft,
  ): Promise<Result<WorkoutProgram>>
  abstract update(program: ReadProgram, content: ProgramContent): Promise<Result<WorkoutProgram>>
  abstract rename(program: ReadProgram, name: string): Promise<Result<WorkoutProgram>>
  abstract setArchived(program: ReadProgram, isArchived: boolean): Promise<Result<WorkoutProgram>>
  abstract activate(programId: string): Promise<Result<WorkoutProgram>>
  abstract clone(program: Pick<WorkoutProgram, 'id' | 'name' | 'categoryId'>): Promise<Result<WorkoutProgram>>
  abstract delete(programId: string): Promise<Result<void>>
  /** Pages are numbered from 1. */
  abstract listRecipients(
    program: Pick<WorkoutProgram, 'id' | 'categoryId'>,
    page: number,
  ): Promise<Result<Page<ProgramRecipient, number>>>
}
