import PauseRounded from '@mui/icons-material/PauseRounded'
import PlayArrowRounded from '@mui/icons-material/PlayArrowRounded'
import { IconButton } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'

export function PauseButton({ isPaused, onToggle }: { isPaused: boolean; onToggle: () => void }) {
  const translate = useTranslate()
  return (
    <IconButton
      aria-label={translate.get(isPaused ? 'workout.assignment.resume' : 'workout.assignment.pause')}
      onClick={onToggle}
    >
      {isPaused ? <PlayArrowRounded /> : <PauseRounded />}
    </IconButton>
  )
}
