import { Typography, type TypographyProps } from '@mui/material'
import type { ElementType } from 'react'
import { DirectedText } from './directed_text'

/** Shows the lines of a text that people have written. Each has its own direction, whatever the page's is. */
export function WrittenText({
  sx,
  noWrap = false,
  children,
  ...options
}: TypographyProps & { component?: ElementType }) {
  const ownStyle = { textAlign: 'left', whiteSpace: noWrap ? 'nowrap' : 'pre-line' }
  return (
    <Typography dir="auto" noWrap={noWrap} sx={[ownStyle, ...(Array.isArray(sx) ? sx : [sx])]} {...options}>
      {typeof children === 'string' ? <DirectedText isOneLine={noWrap}>{children}</DirectedText> : children}
    </Typography>
  )
}
