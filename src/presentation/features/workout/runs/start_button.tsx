import PlayArrowRounded from '@mui/icons-material/PlayArrowRounded'
import { Button } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import { useFocusAfterwards } from '@/platform/navigation/focus_of_page'
import { useAimedAt } from '@/platform/taps/use_aimed_at'

/** The large button that begins a session. */
export function StartButton({ isDisabled, onStart }: { isDisabled: boolean; onStart: () => void }) {
  const translate = useTranslate()
  useFocusAfterwards()
  return (
    <Button
      ref={useAimedAt()}
      variant="contained"
      size="large"
      disabled={isDisabled}
      startIcon={<PlayArrowRounded />}
      onClick={onStart}
      sx={{ minHeight: 72, paddingInline: '32px', borderRadius: '24px', fontSize: '1.25rem' }}
    >
      {translate.get('workout.session.start')}
    </Button>
  )
}

/** Centres the start button on its page. */
export const startStyle = {
  display: 'grid',
  gridTemplateColumns: 'minmax(0, 1fr)',
  placeItems: 'center',
  minHeight: '100%',
  padding: '24px',
} as const
