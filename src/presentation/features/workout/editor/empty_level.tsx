import PlaylistAddRounded from '@mui/icons-material/PlaylistAddRounded'
import { Box, Typography } from '@mui/material'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'

/** Tells the coach how to begin, where a list is still empty. */
export function EmptyLevel({ text }: { text: TextKey }) {
  const translate = useTranslate()
  return (
    <Box sx={{ display: 'grid', justifyItems: 'center', gap: '12px', padding: '32px 16px' }}>
      <PlaylistAddRounded color="primary" sx={{ fontSize: 44 }} />
      <Typography sx={{ textAlign: 'center' }}>{translate.get(text)}</Typography>
    </Box>
  )
}
