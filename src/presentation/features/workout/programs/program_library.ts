import type { WorkoutProgram } from '@/domain/workout/programs/workout_program'
import type { PagedCubit } from '@/presentation/shared/lists/paged_cubit'

export interface ProgramQuestion {
  /** A part of the program's name, to search for. */
  readonly name: string
  readonly isArchived: boolean
}

/** A coach's programs, page by page. */
export type ProgramLibrary = PagedCubit<WorkoutProgram, ProgramQuestion>
