import { Box, type SvgIcon, type SxProps, type Theme } from '@mui/material'

interface IconBadgeProps {
  icon: typeof SvgIcon
  /** Of the ground. */
  size: number
  iconSize?: number
  /** Of the ground's corners; round by itself. */
  radius?: number
  /** Other colours than those of the primary container. */
  sx?: SxProps<Theme>
}

/** An icon on a ground of its own, in front of a title or above it. */
export function IconBadge({ icon: Icon, size, iconSize = 24, radius = size / 2, sx }: IconBadgeProps) {
  return (
    <Box
      aria-hidden
      sx={[
        ({ roles }) => ({
          display: 'grid',
          placeItems: 'center',
          flexShrink: 0,
          width: size,
          height: size,
          borderRadius: `${radius}px`,
          backgroundColor: roles.primaryContainer,
          color: roles.onPrimaryContainer,
        }),
        ...(Array.isArray(sx) ? sx : [sx]),
      ]}
    >
      <Icon sx={{ fontSize: iconSize }} />
    </Box>
  )
}
