import type { Result } from '@/core/errors/result'
import type { Page } from '@/core/json/page'
import type { ProgramRecipient } from './program_recipient'
import type { ProgramContent, WorkoutProgram } from './workout_program'

export interface ProgramFilter {
  readonly categoryId: string
  readonly query: string
  readonly isArchived: boolean
  /** Without drafts and what else nobody can be given. */
  readonly isAssignable: boolean
}

/** What a change names: one that was read before somebody else's change is refused. */
export type ReadProgram = Pick<WorkoutProgram, 'id' | 'version'>

/** What is sent as a new program. */
export interface SentDraft {
  readonly id: string
  /** It was written at an earlier time. If it was saved then, what it says now may be meant as another program. */
  readonly isRestored: boolean
  /** The program that it was made from, which may say the same. */
  readonly originalId: string | null
}

/** A coach's library of programs. Those of a list have no sessions. */
export abstract class WorkoutProgramRepository {
  abstract list(filter: ProgramFilter, cursor: string | null): Promise<Result<Page<WorkoutProgram>>>
  abstract get(programId: string): Promise<Result<WorkoutProgram>>
  /** Publishes what it saves, like `update`. A draft becomes one program, however often it is sent. */
  abstract create(
    categoryId: string,
    content: ProgramContent,
    draft: SentDraft,
  ): Promise<Result<WorkoutProgram>>
  abstract update(program: ReadProgram, content: ProgramContent): Promise<Result<WorkoutProgram>>
  abstract rename(program: ReadProgram, name: string): Promise<Result<WorkoutProgram>>
  abstract setArchived(program: ReadProgram, isArchived: boolean): Promise<Result<WorkoutProgram>>
  abstract activate(programId: string): Promise<Result<WorkoutProgram>>
  /** Answers the copy. */
  abstract clone(program: Pick<WorkoutProgram, 'id' | 'name' | 'categoryId'>): Promise<Result<WorkoutProgram>>
  abstract delete(programId: string): Promise<Result<void>>
  /** Pages are numbered from 1. */
  abstract listRecipients(
    program: Pick<WorkoutProgram, 'id' | 'categoryId'>,
    page: number,
  ): Promise<Result<Page<ProgramRecipient, number>>>
}
