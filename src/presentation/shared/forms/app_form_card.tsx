import { Box } from '@mui/material'
import type { ReactNode } from 'react'
import { withAlpha } from '@/core/theme/colors'

/** A frame around things that belong together, such as the fields of a form. */
export function AppFormCard({ children, ...marks }: { children: ReactNode }) {
  return (
    <Box
      {...marks}
      sx={({ roles }) => ({
        padding: '16px',
        border: `1px solid ${withAlpha(roles.outlineVariant, 0.5)}`,
        borderRadius: '20px',
        backgroundColor: roles.surfaceContainerLowest,
      })}
    >
      {children}
    </Box>
  )
}
