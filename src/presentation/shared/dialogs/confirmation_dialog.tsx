import { Button, DialogActions, DialogContent, DialogTitle, Typography } from '@mui/material'
import type { TextKey } from '@/core/texts/text_table'
import { type Translate, useTranslate } from '@/core/texts/translate'
import type { AppNavigator } from '@/platform/navigation/navigator'
import { useClose } from '@/platform/navigation/navigator_view'

interface ConfirmationOptions {
  title: TextKey
  /** A function, if the text contains something variable, such as a name. */
  message: TextKey | ((translate: Translate) => string)
  /** The label of the button that confirms. */
  confirm: TextKey
  /** "Cancel" by default. */
  cancel?: TextKey
  /** For an action that cannot be undone. */
  isDestructive?: boolean
}

/** Asks the user to confirm an important action. Any way of closing the dialog but the confirming button means no. */
export function ConfirmationDialog({
  title,
  message,
  confirm,
  cancel = 'label.cancel',
  isDestructive = false,
}: ConfirmationOptions) {
  const translate = useTranslate()
  const close = useClose<boolean>()
  return (
    <>
      <DialogTitle>{translate.get(title)}</DialogTitle>
      <DialogContent>
        <Typography variant="bodyMedium">
          {typeof message === 'string' ? translate.get(message) : message(translate)}
        </Typography>
      </DialogContent>
      <DialogActions>
        <Button onClick={() => close(false)}>{translate.get(cancel)}</Button>
        <Button variant="filled" color={isDestructive ? 'error' : 'primary'} onClick={() => close(true)}>
          {translate.get(confirm)}
        </Button>
      </DialogActions>
    </>
  )
}

ConfirmationDialog.show = async (navigator: AppNavigator, options: ConfirmationOptions): Promise<boolean> =>
  (await navigator.push<boolean>(() => <ConfirmationDialog {...options} />, { kind: 'dialog' })) === true
