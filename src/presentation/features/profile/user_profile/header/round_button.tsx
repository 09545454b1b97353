import { CircularProgress, IconButton, type SvgIcon } from '@mui/material'
import type { Ref } from 'react'
import { withAlpha } from '@/core/theme/colors'
import { mirroredIcon } from '@/core/theme/mirrored_icon'

interface RoundButtonProps {
  ref?: Ref<HTMLButtonElement>
  icon: typeof SvgIcon
  label: string
  /** Points along the way of reading. */
  isDirected?: boolean
  /** Shows that what it does is being done. */
  isBusy?: boolean
  hasMenu?: boolean
  onTap: () => void
}

/** A button that can be seen on any photo. */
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
        // The ground is smaller than what can be hit.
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
