import { Typography, type TypographyProps } from '@mui/material'
import type { ElementType } from 'react'
import { directionIn } from '@/core/theme/text_direction'
import { renderNumbers } from '@/presentation/shared/layout/directed_text'

interface NotificationWordsProps extends TypographyProps {
  children: string
  component?: ElementType
  /** Undefined if the language of the text is not known. */
  language: string | undefined
}

/** A text of a notification. It runs in the direction of its language, even if it contains names in another script. */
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
