/*
 * Draws a toast in the middle of the screen, on a fixed layer that lets all taps through to the
 * page. `useFloatingLife` starts the exit after 2000 ms, and 200 ms later the slot is told to drop
 * this toast by its id.
 */
import { Box } from '@mui/material'
import { keyframes } from '@mui/material/styles'
import { withAlpha } from '@/core/theme/colors'
import type { Floating } from './floating_slot'
import { type Toast, ToastHelper } from './toast_helper'
import { useFloatingLife } from './use_floating_life'

const enter = keyframes`from { opacity: 0; transform: scale(0.9) }`
/**
 * Has to last as long as `exitTime` in `useFloatingLife`, 200 ms. `forwards` keeps the toast
 * invisible between the end of the animation and its removal.
 */
const leave = keyframes`to { opacity: 0; transform: scale(0.9) }`

export function ToastView({ toast }: { toast: Floating<Toast> }) {
  const { isLeaving } = useFloatingLife(2000, () => ToastHelper.slot.finish(toast.id))
  return (
    <Box
      sx={({ zIndex }) => ({
        position: 'fixed',
        inset: 0,
        zIndex: zIndex.snackbar,
        display: 'grid',
        placeItems: 'center',
        padding: '24px',
        pointerEvents: 'none',
      })}
    >
      <Box
        role="alert"
        aria-live="polite"
        sx={({ roles, typography }) => ({
          ...typography.bodyMedium,
          padding: '12px 20px',
          borderRadius: '100px',
          textAlign: 'center',
          color: roles.onInverseSurface,
          backgroundColor: withAlpha(roles.inverseSurface, 0.95),
          boxShadow: `0 4px 8px ${withAlpha(roles.shadow, 0.1)}`,
          animation: isLeaving
            ? `${leave} 200ms cubic-bezier(0.32, 0, 0.67, 0) forwards`
            : `${enter} 300ms cubic-bezier(0.33, 1, 0.68, 1)`,
        })}
      >
        {toast.message}
      </Box>
    </Box>
  )
}
