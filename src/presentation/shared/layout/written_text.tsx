import { Typography, type TypographyProps } from '@mui/material'
import type { ElementType } from 'react'
import { DirectedText } from './directed_text'

/** What people have written, which runs in its own direction, whatever the page's. */
export function WrittenText({ sx, children, ...options }: TypographyProps & { component?: ElementType }) {
  return (
    <Typography dir="auto" sx={[{ textAlign: 'left' }, ...(Array.isArray(sx) ? sx : [sx])]} {...options}>
      {typeof children === 'string' ? <DirectedText>{children}</DirectedText> : children}
    </Typography>
  )
}
