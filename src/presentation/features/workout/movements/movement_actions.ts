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

/** Returns null if the coach has gone on to another page or question before the answer has come. */
async function countUses({ navigator, library }: Around, movement: WorkoutMovement) {
  const hasStayed = navigator.rememberTop()
  const uses = await library.countReferences(movement)
  return hasStayed() ? uses : null
}

/** Renames a movement. Warns the coach first, unless no program uses it, because programs will show the new name. */
export async function renameMovement(around: Around, movement: WorkoutMovement) {
  const { navigator, library } = around
  const uses = await countUses(around, movement)
  if (!uses) return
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

/** Deletes a movement, but only if no program uses it. */
export async function deleteMovement(around: Around, movement: WorkoutMovement) {
  const { navigator, translate, library } = around
  const uses = await countUses(around, movement)
  if (!uses) return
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

/** Deletes a category, but only if it is empty. */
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
