import type { WorkoutProgram } from '@/domain/workout/programs/workout_program'
import type { AppNavigator } from '@/platform/navigation/navigator'
import type { PagedCubit } from '@/presentation/shared/lists/paged_cubit'

export interface ProgramQuestion {
  /** A part of the program's name, to search for. */
  readonly name: string
  readonly isArchived: boolean
}

/** A coach's programs, page by page. */
export type ProgramLibrary = PagedCubit<WorkoutProgram, ProgramQuestion>

/**
 * Returns a function that tells after an await whether the coach still looks at the library. They have gone on if
 * something else has opened, if they have picked a program, or if it shows others by now, such as archived ones.
 */
export function rememberLibrary(navigator: AppNavigator, library: ProgramLibrary): () => boolean {
  const isOnTop = navigator.rememberTop()
  const { query } = library.state
  return () => isOnTop() && !library.isClosed && library.state.query === query
}
