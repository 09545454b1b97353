import { Box } from '@mui/material'
import type { ReactNode } from 'react'

/** A background for things that belong together on the page of a run. */
export function RunSurface({
  isEmphasized = false,
  children,
}: {
  isEmphasized?: boolean
  children: ReactNode
}) {
  return (
    <Box
      sx={({ roles }) => ({
        padding: '16px',
        borderRadius: '20px',
        backgroundColor: isEmphasized
          ? `color-mix(in srgb, ${roles.primaryContainer} 18%, ${roles.surfaceContainerHigh})`
          : roles.surfaceContainerLow,
      })}
    >
      {children}
    </Box>
  )
}
