import CloudOffRounded from '@mui/icons-material/CloudOffRounded'
import RefreshRounded from '@mui/icons-material/RefreshRounded'
import WifiOffRounded from '@mui/icons-material/WifiOffRounded'
import { Box, Button, Typography } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import { withAlpha } from '@/core/theme/colors'
import type { AppNavigator } from '@/platform/navigation/navigator'
import { useClose } from '@/platform/navigation/navigator_view'
import { SheetHandle } from '@/presentation/shared/dialogs/sheet_handle'
import { IconBadge } from './icon_badge'

interface RetryOptions {
  offline: boolean
  message: string
  onRetry: () => void
}

/** Explains a failure and offers to try again. */
export const AppRetryBottomSheet = {
  /** Resolves when the sheet is closed. If the user has chosen to try again, `onRetry` is called then. */
  async show(navigator: AppNavigator, { offline, message, onRetry }: RetryOptions): Promise<void> {
    const again = await navigator.push<boolean>(() => <RetrySheet offline={offline} message={message} />, {
      kind: 'sheet',
    })
    if (again) onRetry()
  },
}

function RetrySheet({ offline, message }: Omit<RetryOptions, 'onRetry'>) {
  const translate = useTranslate()
  const close = useClose<boolean>()
  return (
    <>
      <SheetHandle />
      <Box
        sx={{
          display: 'flex',
          flexDirection: 'column',
          alignItems: 'center',
          padding: '8px 24px calc(24px + env(safe-area-inset-bottom))',
          textAlign: 'center',
        }}
      >
        <IconBadge
          icon={offline ? WifiOffRounded : CloudOffRounded}
          size={72}
          iconSize={36}
          sx={({ roles }) => ({
            backgroundColor: withAlpha(offline ? roles.primaryContainer : roles.errorContainer, 0.5),
            color: offline ? roles.primary : roles.error,
          })}
        />
        <Typography variant="titleLarge" component="h2" sx={{ marginTop: '16px', fontWeight: 700 }}>
          {translate.get(offline ? 'label.offline_title' : 'label.problem_has_occurred')}
        </Typography>
        <Typography
          variant="bodyMedium"
          sx={({ roles }) => ({ margin: '8px 0 24px', lineHeight: 1.5, color: roles.onSurfaceVariant })}
        >
          {message}
        </Typography>
        <Button variant="filled" fullWidth startIcon={<RefreshRounded />} onClick={() => close(true)}>
          {translate.get('label.try_again')}
        </Button>
        <Button onClick={() => close()}>{translate.get('label.cancel')}</Button>
      </Box>
    </>
  )
}
