import type { TextKey } from '@/core/texts/text_table'
import type { AppNavigator } from '@/platform/navigation/navigator'
import { ConfirmationDialog } from '@/presentation/shared/dialogs/confirmation_dialog'

/** Asks for confirmation before an action that affects another user. */
export const confirmAction = (navigator: AppNavigator, confirm: TextKey): Promise<boolean> =>
  ConfirmationDialog.show(navigator, {
    title: 'label.confirm_action',
    message: 'label.confirm_action_message',
    confirm,
  })
