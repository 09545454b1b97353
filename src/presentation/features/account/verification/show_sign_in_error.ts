import { SnackBarHelper } from '@/core/helpers/snack_bar_helper'
import type { Translate } from '@/core/texts/translate'
import type { AppNavigator } from '@/platform/navigation/navigator'
import { showAccountDeactivatedDialog } from '@/presentation/features/help/account_deactivated_dialog'

/** Tells why a step of signing in failed. A deactivated account needs more than a passing message. */
export function showSignInError(navigator: AppNavigator, translate: Translate, errorMessage: string): void {
  if (errorMessage === 'errors.account_deactivated') void showAccountDeactivatedDialog(navigator)
  else SnackBarHelper.show(translate.getByName(errorMessage), { type: 'error' })
}
