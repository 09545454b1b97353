import { Button, DialogActions, DialogContent, DialogTitle, Typography } from '@mui/material'
import type { TextKey } from '@/core/texts/text_table'
import { type Translate, useTranslate } from '@/core/texts/translate'
import type { AppNavigator } from '@/platform/navigation/navigator'
import { useClose } from '@/platform/navigation/navigator_view'

interface ConfirmationOptions {
  title: TextKey
  /** The function is for a text that names something. */
  message: TextKey | ((translate: Translate) => string)
  /** What the button that goes on says. */
  confirm: TextKey
  /** "Cancel" by itself. */
  cancel?: TextKey
  /** For what cannot be undone. */
  isDestructive?: boolean
}

/** Asks before something that matters. Any way of closing but the one button means no. */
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
