/*
 * Triggers the app's snack bars and toasts from buttons: one snack bar for each type, one with its
 * own content and a tap action, one raised from inside a dialog, and a plain toast. Nothing
 * appears until a button is pressed, and the components keep no state of their own.
 */
import NotificationsRounded from '@mui/icons-material/NotificationsRounded'
import { Button, DialogContent, Stack, Typography } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { SnackBarHelper } from '@/presentation/shared/feedback/snack_bar_helper'
import { ToastHelper } from '@/presentation/shared/feedback/toast_helper'
import type { GallerySection } from '../section'

/**
 * `as const` keeps the four literal types; as plain strings they would lose the link to the option
 * they are passed as. Each value is also the key and the caption of its button.
 */
const types = ['success', 'error', 'warning', 'info'] as const

function SnackBars() {
  const translate = useTranslate()
  return (
    <Stack direction="row" spacing={1}>
      {types.map((type) => (
        <Button
          key={type}
          variant="outlined"
          onClick={() => SnackBarHelper.show(translate.get('gate.retry_exhausted'), { type })}
        >
          {type}
        </Button>
      ))}
    </Stack>
  )
}

function Banner() {
  const show = () =>
    SnackBarHelper.show('', {
      content: (
        <Stack direction="row" spacing={2} sx={{ alignItems: 'center' }}>
          <NotificationsRounded />
          <div>
            <Typography variant="titleSmall" sx={{ color: 'inherit' }}>
              سارا احمدی
            </Typography>
            <Typography variant="bodyMedium" sx={{ color: 'inherit' }}>
              فردا ساعت هفت تمرین داریم؟
            </Typography>
          </div>
        </Stack>
      ),
      // The tap answers with a toast, which makes it visible that the handler ran.
      onTap: () => ToastHelper.show('Opened'),
    })
  return <Button onClick={show}>Show</Button>
}

function OverDialog() {
  const navigator = useNavigator()
  const translate = useTranslate()
  // The button inside the dialog does not close it, so the snack bar has to appear while the
  // dialog is still open. `translate` is taken from the component that opens the dialog.
  const open = () =>
    navigator.push(
      () => (
        <DialogContent>
          <Button onClick={() => SnackBarHelper.show(translate.get('gate.error'), { type: 'error' })}>
            Report
          </Button>
        </DialogContent>
      ),
      { kind: 'dialog', label: 'Dialog' },
    )
  return <Button onClick={open}>Open</Button>
}

function Toasts() {
  const translate = useTranslate()
  return <Button onClick={() => ToastHelper.show(translate.get('gate.syncing'))}>Show</Button>
}

export const section: GallerySection = {
  title: 'Snack bars and toasts',
  examples: {
    'snack bars': SnackBars,
    'with content and a tap': Banner,
    'over a dialog': OverDialog,
    toast: Toasts,
  },
}
