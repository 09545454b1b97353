import { Box } from '@mui/material'
import type { ReactNode } from 'react'

/** Words for screen readers that the picture says without them. */
export function VisuallyHidden({
  id,
  component = 'span',
  children,
}: {
  id?: string
  component?: 'span' | 'h1'
  children: ReactNode
}) {
  return (
    <Box
      id={id}
      component={component}
      sx={{ position: 'absolute', width: '1px', height: '1px', overflow: 'hidden', clipPath: 'inset(50%)' }}
    >
      {children}
    </Box>
  )
}
