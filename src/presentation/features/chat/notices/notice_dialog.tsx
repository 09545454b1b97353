import { Button, DialogActions, DialogContent, DialogTitle, Typography } from '@mui/material'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import type { AppNavigator } from '@/platform/navigation/navigator'
import { useClose } from '@/platform/navigation/navigator_view'

interface NoticeDialogProps {
  title: TextKey
  message: TextKey
}

/** Something that its reader has to take note of, and can do nothing about here. */
function NoticeDialog({ title, message }: NoticeDialogProps) {
  const translate = useTranslate()
  const close = useClose()
  return (
    <>
      <DialogTitle>{translate.get(title)}</DialogTitle>
      <DialogContent>
        <Typography variant="bodyMedium">{translate.get(message)}</Typography>
      </DialogContent>
      <DialogActions>
        <Button variant="filled" onClick={() => close()}>
          {translate.get('label.ok')}
        </Button>
      </DialogActions>
    </>
  )
}

export function showNotice(navigator: AppNavigator, notice: NoticeDialogProps): Promise<void> {
  return navigator.push(() => <NoticeDialog {...notice} />, { kind: 'dialog', dismissible: false })
}
