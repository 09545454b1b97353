import type { Translate } from '@/core/texts/translate'
import type { MovementCategory, WorkoutMovement } from '@/domain/workout/movements/workout_movement'
import type { AppNavigator } from '@/platform/navigation/navigator'
import { ConfirmationDialog } from '@/presentation/shared/dialogs/confirmation_dialog'
import { SnackBarHelper } from '@/presentation/shared/feedback/snack_bar_helper'
import { askToRename } from './ask_for_names'
import type { MovementLibraryCubit } from './movement_library_cubit'

interface Around {
  readonly navigator: AppNavigator
  readonly translate: Translate
  readonly library: MovementLibraryCubit
}

interface AroundMovement extends Around {
  /** Whether its coach is still where they asked for it. */
  readonly hasStayed: () => boolean
}

/** Programs show a movement by its name, so its coach hears of them first. */
export async function renameMovement(
  { navigator, library, hasStayed }: AroundMovement,
  movement: WorkoutMovement,
) {
  const uses = await library.countReferences(movement)
  if (!hasStayed()) return
  const goesOn =
    (uses.ok && uses.value === 0) ||
    (await ConfirmationDialog.show(
      navigator,
      uses.ok
        ? {
            title: 'workout.movement.used_title',
            message: (translate) => translate.get('workout.movement.used_body', { count: uses.value }),
            confirm: 'workout.movement.apply_everywhere',
          }
        : {
            title: 'workout.movement.rename_warning_title',
            message: 'workout.movement.rename_warning_body',
            confirm: 'label.continue',
          },
    ))
  if (goesOn) await askToRename(navigator, library, movement)
}

/** Only what no program uses can go. */
export async function deleteMovement(
  { navigator, translate, library, hasStayed }: AroundMovement,
  movement: WorkoutMovement,
) {
  const uses = await library.countReferences(movement)
  if (!hasStayed()) return
  if (!uses.ok) {
    SnackBarHelper.show(translate.get('workout.movement.usage_check_failed'), { type: 'error' })
    return
  }
  if (uses.value > 0) {
    const text = translate.get('workout.movement.used_cannot_delete', { count: uses.value })
    SnackBarHelper.show(text, { type: 'warning' })
    return
  }
  const isWanted = await ConfirmationDialog.show(navigator, {
    title: 'workout.movement.delete_title',
    message: (texts) => texts.get('workout.movement.delete_body', { name: movement.name }),
    confirm: 'label.delete',
    isDestructive: true,
  })
  if (isWanted) await library.delete(movement)
}

/** Only an empty one can go. */
export async function deleteCategory({ navigator, translate, library }: Around, category: MovementCategory) {
  if (category.movementCount > 0) {
    const text = translate.get('workout.movement.category_not_empty', { count: category.movementCount })
    SnackBarHelper.show(text, { type: 'warning' })
    return
  }
  const isWanted = await ConfirmationDialog.show(navigator, {
    title: 'workout.movement.delete_category_title',
    message: 'workout.movement.delete_category_body',
    confirm: 'label.delete',
    isDestructive: true,
  })
  if (isWanted) await library.deleteCategory(category)
}
