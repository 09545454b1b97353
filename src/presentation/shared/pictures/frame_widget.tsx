/*
 * Clips its children to a circle that keeps its size in a flex row, over a gradient whose radius
 * is the full size, so its middle colour falls exactly on the rim.
 */
import { Box } from '@mui/material'
import type { ReactNode } from 'react'

/** A round frame for a profile picture. */
export function FrameWidget({ size, children }: { size: number; children: ReactNode }) {
  return (
    <Box
      sx={({ roles }) => ({
        flexShrink: 0,
        width: size,
        height: size,
        borderRadius: '50%',
        overflow: 'hidden',
        background: `radial-gradient(circle ${size}px, ${roles.inversePrimary}, ${roles.primary}, ${roles.inversePrimary})`,
      })}
    >
      {children}
    </Box>
  )
}
