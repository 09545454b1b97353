import { Box, Button, Typography } from '@mui/material'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'

interface PageControlsProps {
  /** Counts from 1. */
  page: number
  hasNext: boolean
  busy: boolean
  onPrevious: () => void
  onNext: () => void
  hintKey?: TextKey
}

/** The buttons for a list that is shown page by page; nothing if there is only one page. */
export function PageControls({ page, hasNext, busy, onPrevious, onNext, hintKey }: PageControlsProps) {
  const translate = useTranslate()
  if (!hasNext && page === 1) return null
  return (
    <Box sx={{ paddingTop: '8px' }}>
      {hintKey && <Typography variant="bodyMedium">{translate.get(hintKey)}</Typography>}
      <Box
        sx={{ display: 'flex', flexWrap: 'wrap', gap: '8px', alignItems: 'center', justifyContent: 'center' }}
      >
        <Button disabled={busy || page <= 1} onClick={onPrevious}>
          {translate.get('label.previous')}
        </Button>
        <Typography variant="bodyMedium" role="status">
          {translate.get('label.page_number', { page })}
        </Typography>
        <Button disabled={busy || !hasNext} onClick={onNext}>
          {translate.get('label.next')}
        </Button>
      </Box>
    </Box>
  )
}
