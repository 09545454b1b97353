import { Typography, type TypographyProps } from '@mui/material'
import type { ElementType } from 'react'
import { withDirections } from '@/core/theme/text_direction'

/** What people have written, which runs in its own direction, whatever the page's. */
export function WrittenText({ children, ...options }: TypographyProps & { component?: ElementType }) {
  return (
    <Typography dir="auto" align="left" {...options}>
      {typeof children === 'string' ? withDirections(children) : children}
    </Typography>
  )
}
