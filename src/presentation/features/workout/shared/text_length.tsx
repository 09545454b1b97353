import { Typography } from '@mui/material'
import { localDigits } from '@/core/formats/local_digits'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'

interface TextLengthProps {
  text: string
  most: number
  tooLong: TextKey
}

/** Shows how long a text is. If it is too long, the number turns red, instead of stopping the user in mid-sentence. */
export function TextLength({ text, most, tooLong }: TextLengthProps) {
  const translate = useTranslate()
  const isTooLong = text.length > most
  return (
    <Typography
      variant="bodySmall"
      component="span"
      sx={({ roles }) => ({ color: isTooLong ? roles.error : roles.onSurfaceVariant })}
    >
      {localDigits(`${text.length} / ${most}`, translate.language)}
      {isTooLong && ` · ${translate.get(tooLong)}`}
    </Typography>
  )
}
