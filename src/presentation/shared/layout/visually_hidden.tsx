import { Box } from '@mui/material'
import type { ReactNode, Ref } from 'react'

/** A text for screen readers only. Others learn the same from what they see. */
export function VisuallyHidden({
  ref,
  id,
  component = 'span',
  children,
}: {
  ref?: Ref<HTMLElement>
  id?: string
  component?: 'span' | 'h1'
  children: ReactNode
}) {
  return (
    <Box
      ref={ref}
      id={id}
      component={component}
      sx={{ position: 'absolute', width: '1px', height: '1px', overflow: 'hidden', clipPath: 'inset(50%)' }}
    >
      {children}
    </Box>
  )
}
