import { Box, type SxProps, type Theme } from '@mui/material'
import type { ReactNode } from 'react'

/** A skeleton of boxes over which light passes while the real content loads. Screen readers skip it. */
export function AppShimmer({ children }: { children: ReactNode }) {
  return (
    <div className="shimmer" aria-hidden>
      {children}
    </div>
  )
}

interface AppShimmerPlaceholderProps {
  /** Without a size the box follows its surroundings. */
  width?: number | string
  height?: number | string
  radius?: number
  circle?: boolean
  sx?: SxProps<Theme>
}

/** One box of a skeleton. */
export function AppShimmerPlaceholder({
  width,
  height,
  radius = 0,
  circle = false,
  sx,
}: AppShimmerPlaceholderProps) {
  return (
    <Box
      sx={[
        ({ roles }) => ({
          width,
          height,
          flexShrink: 0,
          borderRadius: circle ? '50%' : `${radius}px`,
          backgroundColor: roles.surfaceContainerHighest,
        }),
        ...(Array.isArray(sx) ? sx : [sx]),
      ]}
    />
  )
}
