/*
 * Renders two translated paragraphs, stacked with a small gap and without a heading or buttons,
 * which the dialog around them has to supply.
 */
import { Stack, Typography } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'

/** Explains why the key needs a backup. */
export function BackupExplanation() {
  const translate = useTranslate()
  return (
    <Stack spacing="8px">
      <Typography variant="bodyMedium">{translate.get('guide.backup.explanation')}</Typography>
      <Typography variant="bodyMedium">{translate.get('guide.backup.password_note')}</Typography>
    </Stack>
  )
}
