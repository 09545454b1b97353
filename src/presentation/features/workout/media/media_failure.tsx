/*
 * Shows the failure held by a `WorkoutMediaCubit` as a button with its explanation, and nothing
 * while there is none.
 */
import RefreshRounded from '@mui/icons-material/RefreshRounded'
import { Button, type ButtonProps } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import { useCubitState } from '@/platform/state_holders/hooks'
import type { WorkoutMediaCubit } from './workout_media_cubit'

interface MediaFailureProps extends Pick<ButtonProps, 'color'> {
  media: WorkoutMediaCubit
}

/** Tells why a file could not be loaded. A tap tries again. */
export function MediaFailure({ media, color }: MediaFailureProps) {
  const translate = useTranslate()
  const failure = useCubitState(media, (state) => state.failure)
  // `retry` clears the failure before its new download has ended, so a tap takes the button away
  // without waiting for the result.
  if (!failure) return null
  return (
    <Button
      color={color}
      startIcon={<RefreshRounded />}
      onClick={media.retry}
      sx={{ height: 'auto', textAlign: 'left' }}
    >
      {translate.explain(failure)}
    </Button>
  )
}
