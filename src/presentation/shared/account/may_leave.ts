import type { ReasonToStay } from '@/application/account/reasons_to_stay'
import type { Translate } from '@/core/texts/translate'
import type { AppNavigator } from '@/platform/navigation/navigator'
import { ConfirmationDialog } from '@/presentation/shared/dialogs/confirmation_dialog'
import { SnackBarHelper } from '@/presentation/shared/feedback/snack_bar_helper'

interface LeavingAccount {
  userId: string
  reasons: readonly ReasonToStay[]
  /** Whether the page that asks is still open. */
  isOpen: () => boolean
  navigator: AppNavigator
  translate: Translate
}

/**
 * Returns whether the account may be signed out or deleted: there is no reason against it, or the user confirms it all
 * the same.
 */
export async function mayLeave({
  userId,
  reasons,
  isOpen,
  navigator,
  translate,
}: LeavingAccount): Promise<boolean> {
  for (const { holdsFor, title, message } of reasons) {
    const holds = await holdsFor(userId)
    if (!isOpen()) return false
    if (!holds.ok) {
      SnackBarHelper.show(translate.get('errors.server'), { type: 'error' })
      return false
    }
    if (!holds.value) continue
    const goesOn = await ConfirmationDialog.show(navigator, { title, message, confirm: 'label.logout' })
    if (!goesOn || !isOpen()) return false
  }
  return true
}
