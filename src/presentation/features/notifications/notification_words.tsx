import { Typography, type TypographyProps } from '@mui/material'
import type { ElementType } from 'react'
import { directionIn } from '@/core/theme/text_direction'

interface NotificationWordsProps extends TypographyProps {
  component?: ElementType
  /** Absent for words that came without one. */
  language: string | undefined
}

/** A sentence of a notification runs as its language does, whatever names stand in it. */
export function NotificationWords({ language, sx, ...options }: NotificationWordsProps) {
  return (
    <Typography
      dir={language ? directionIn(language) : 'auto'}
      sx={[{ textAlign: 'left' }, ...(Array.isArray(sx) ? sx : [sx])]}
      {...options}
    />
  )
}
