import { Typography, type TypographyProps } from '@mui/material'
import type { ElementType } from 'react'
import { directionIn } from '@/core/theme/text_direction'
import { renderNumbers } from '@/presentation/shared/layout/directed_text'

interface NotificationWordsProps extends TypographyProps {
  children: string
  component?: ElementType
  /** Absent for words that came without one. */
  language: string | undefined
}

/** A sentence of a notification runs as its language does, whatever names stand in it. */
export function NotificationWords({ language, sx, children, ...options }: NotificationWordsProps) {
  const direction = language ? directionIn(language) : undefined
  return (
    <Typography
      dir={direction ?? 'auto'}
      sx={[{ textAlign: 'left' }, ...(Array.isArray(sx) ? sx : [sx])]}
      {...options}
    >
      {direction ? renderNumbers(children, direction) : children}
    </Typography>
  )
}
