import { Box, type SvgIcon, type SxProps, type Theme } from '@mui/material'

interface IconBadgeProps {
  icon: typeof SvgIcon
  /** The width and height of the background. */
  size: number
  iconSize?: number
  /** The radius of the background's corners. By default the background is a circle. */
  radius?: number
  /** Can replace the default colours, which are those of the primary container. */
  sx?: SxProps<Theme>
}

/** An icon on a coloured background, in front of a title or above it. */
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
