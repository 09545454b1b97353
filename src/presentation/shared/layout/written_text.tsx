import { Typography, type TypographyProps } from '@mui/material'
import type { ElementType } from 'react'
import { directionIn } from '@/core/theme/text_direction'
import { DirectedText } from './directed_text'

interface WrittenTextProps extends TypographyProps {
  component?: ElementType
  /** Of a sentence that a service says, which runs as the language does, whatever names it holds. */
  language?: string
}

/** What people have written, which runs in its own direction, whatever the page's. */
export function WrittenText({ language, sx, children, ...options }: WrittenTextProps) {
  return (
    <Typography
      dir={language ? directionIn(language) : 'auto'}
      sx={[{ textAlign: 'left' }, ...(Array.isArray(sx) ? sx : [sx])]}
      {...options}
    >
      {typeof children === 'string' && !language ? <DirectedText>{children}</DirectedText> : children}
    </Typography>
  )
}
