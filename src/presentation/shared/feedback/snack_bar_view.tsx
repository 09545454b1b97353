import CheckCircleRounded from '@mui/icons-material/CheckCircleRounded'
import CloseRounded from '@mui/icons-material/CloseRounded'
import ErrorRounded from '@mui/icons-material/ErrorRounded'
import InfoRounded from '@mui/icons-material/InfoRounded'
import WarningRounded from '@mui/icons-material/WarningRounded'
import { Box, ButtonBase, IconButton, type SvgIcon, Typography } from '@mui/material'
import { keyframes } from '@mui/material/styles'
import { useId } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { withAlpha } from '@/core/theme/colors'
import { noticeColors } from '@/core/theme/notice_colors'
import type { Floating } from './floating_slot'
import { type SnackBar, SnackBarHelper, type SnackBarType } from './snack_bar_helper'
import { useFloatingLife } from './use_floating_life'

const icons: Record<SnackBarType, typeof SvgIcon> = {
  success: CheckCircleRounded,
  error: ErrorRounded,
  warning: WarningRounded,
  info: InfoRounded,
}

const enter = keyframes`from { opacity: 0; transform: var(--away) }`
/** At first, taps go through the buttons: such an early tap was meant for what is below the new snack bar. */
const letThrough = keyframes`from, to { pointer-events: none }`
const leave = keyframes`to { opacity: 0; transform: var(--away) }`

export function SnackBarView({ snackBar }: { snackBar: Floating<SnackBar> }) {
  const translate = useTranslate()
  const textId = useId()
  const { isLeaving, leave: close } = useFloatingLife(3000, () => SnackBarHelper.slot.finish(snackBar.id))
  const Icon = icons[snackBar.type]
  return (
    <Box
      sx={({ roles, zIndex }) => ({
        ...edgeOfScreen,
        top: `calc(${snackBar.onTap ? belowAppBar : '8px'} + env(safe-area-inset-top))`,
        zIndex: zIndex.snackbar,
        display: 'flex',
        alignItems: 'center',
        gap: '8px',
        padding: '14px 16px',
        borderRadius: '12px',
        ...noticeColors[snackBar.type],
        boxShadow: `0 2px 8px ${withAlpha(roles.shadow, 0.08)}, 0 1px 4px ${withAlpha(roles.shadow, 0.04)}`,
        '--away': 'translateY(-50%)',
        '@media (prefers-reduced-motion: reduce)': { '--away': 'none' },
        animation: isLeaving
          ? `${leave} 200ms cubic-bezier(0.3, 0, 0.8, 0.15) forwards`
          : `${enter} 500ms cubic-bezier(0.05, 0.7, 0.1, 1)`,
        // Only the buttons take taps. So a message without `onTap` does not block the page's back button below it.
        pointerEvents: 'none',
        '& > button': { pointerEvents: 'auto', animation: `${letThrough} 800ms` },
      })}
    >
      {snackBar.onTap && (
        <ButtonBase
          aria-labelledby={textId}
          onClick={snackBar.onTap}
          sx={{ position: 'absolute', inset: 0, borderRadius: 'inherit' }}
        />
      )}
      <Box id={textId} role="alert" aria-live="polite" sx={contentStyle}>
        {snackBar.content ?? (
          <>
            <Icon />
            <Typography
              component="span"
              variant="bodyMedium"
              sx={{ lineHeight: 1.43, color: 'inherit', overflowWrap: 'anywhere' }}
            >
              {snackBar.message}
            </Typography>
          </>
        )}
      </Box>
      <IconButton
        color="inherit"
        aria-label={translate.get('label.close')}
        onClick={close}
        sx={{ minWidth: 44, minHeight: 44, padding: 0, margin: '-12px' }}
      >
        <CloseRounded sx={{ fontSize: 20 }} />
      </IconButton>
    </Box>
  )
}

/**
 * The position of a card with `onTap`. At the top, it would take taps that are meant for the page's back button. Other
 * messages are at the top, so that they do not cover the first field of a form.
 */
const belowAppBar = '64px'

const edgeOfScreen = {
  position: 'fixed',
  left: 'calc(16px + env(safe-area-inset-left))',
  right: 'calc(16px + env(safe-area-inset-right))',
} as const

const contentStyle = {
  flex: 1,
  minWidth: 0,
  display: 'flex',
  alignItems: 'center',
  gap: '16px',
} as const
