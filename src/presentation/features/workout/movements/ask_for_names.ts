import { isNameTaken } from '@/domain/workout/movements/movement_name'
import type { MovementCategory, WorkoutMovement } from '@/domain/workout/movements/workout_movement'
import type { AppNavigator } from '@/platform/navigation/navigator'
import type { MovementLibraryCubit } from './movement_library_cubit'
import { askForName } from './name_dialog'

/** Asks for the name of a new category, which is selected afterwards. */
export const askForCategory = (
  navigator: AppNavigator,
  library: MovementLibraryCubit,
): Promise<MovementCategory | undefined> =>
  askForName(navigator, {
    title: 'workout.movement.create_category_title',
    label: 'workout.movement.category_name',
    validate: (name) =>
      isNameTaken(name, library.state.categories ?? []) ? 'workout.movement.category_duplicate' : null,
    save: library.createCategory,
  })

/** Asks for the name of a new movement in the selected category. */
export const askForMovement = (
  navigator: AppNavigator,
  library: MovementLibraryCubit,
): Promise<WorkoutMovement | undefined> =>
  askForName(navigator, {
    title: 'workout.movement.create_title',
    label: 'workout.movement.name',
    validate: (name) =>
      isNameTaken(name, library.state.movements ?? []) ? 'workout.movement.duplicate' : null,
    save: library.create,
  })

export const askToRename = (
  navigator: AppNavigator,
  library: MovementLibraryCubit,
  movement: WorkoutMovement,
) =>
  askForName(navigator, {
    title: 'workout.movement.edit_title',
    label: 'workout.movement.name',
    initialName: movement.name,
    save: (name) => library.rename(movement, name),
  })

export const askToRenameCategory = (
  navigator: AppNavigator,
  library: MovementLibraryCubit,
  category: MovementCategory,
) =>
  askForName(navigator, {
    title: 'workout.movement.edit_category_title',
    label: 'workout.movement.category_name',
    initialName: category.name,
    save: (name) => library.renameCategory(category, name),
  })
