import { CircularProgress, IconButton, type SvgIcon } from '@mui/material'
import type { Ref } from 'react'
import { withAlpha } from '@/core/theme/colors'
import { mirroredIcon } from '@/core/theme/mirrored_icon'

interface RoundButtonProps {
  ref?: Ref<HTMLButtonElement>
  icon: typeof SvgIcon
  label: string
  /** The icon shows a direction, and is mirrored in right-to-left languages. */
  isDirected?: boolean
  /** The button's action is running: a spinner replaces the icon, and taps are ignored. */
  isBusy?: boolean
  hasMenu?: boolean
  onTap: () => void
}

/** A button with a dark background, so that it is visible on any photo. */
export function RoundButton({
  ref,
  icon: Icon,
  label,
  isDirected = false,
  isBusy = false,
  hasMenu = false,
  onTap,
}: RoundButtonProps) {
  return (
    <IconButton
      ref={ref}
      aria-label={label}
      aria-haspopup={hasMenu ? 'menu' : undefined}
      aria-busy={isBusy}
      onClick={isBusy ? undefined : onTap}
      sx={({ roles }) => ({
        isolation: 'isolate',
        color: 'white',
        // The visible background is smaller than the touch area.
        '&::before': {
          content: '""',
          position: 'absolute',
          zIndex: -1,
          inset: 4,
          borderRadius: '50%',
          backgroundColor: withAlpha(roles.scrim, 0.56),
        },
      })}
    >
      {isBusy ? (
        <CircularProgress size={22} thickness={5} enableTrackSlot={false} sx={{ color: 'white' }} />
      ) : (
        <Icon sx={isDirected ? mirroredIcon : undefined} />
      )}
    </IconButton>
  )
}
