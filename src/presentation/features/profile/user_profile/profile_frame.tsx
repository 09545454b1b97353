import { Box } from '@mui/material'
import type { ReactNode } from 'react'

/** What a profile stands on. All of it scrolls. */
export function ProfileFrame({ children }: { children: ReactNode }) {
  return (
    <Box
      sx={({ roles }) => ({
        height: '100%',
        overflowY: 'auto',
        // The photos are as high as there is room.
        containerType: 'size',
        paddingTop: 'env(safe-area-inset-top)',
        backgroundColor: roles.surfaceContainerLow,
      })}
    >
      {children}
    </Box>
  )
}
