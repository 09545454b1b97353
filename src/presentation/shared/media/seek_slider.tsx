import { toClockString } from '@/core/formats/format_duration'
import { useTranslate } from '@/core/texts/translate'

interface SeekSliderProps {
  /** All times are in seconds. */
  position: number
  start?: number
  end: number
  onSeek: (position: number) => void
}

/** Shows the position of a player, and lets the user change it. Its look is up to the views around it. */
export function SeekSlider({ position, start = 0, end, onSeek }: SeekSliderProps) {
  const translate = useTranslate()
  const shown = Math.min(Math.max(start, position), end)
  return (
    <input
      type="range"
      dir="ltr"
      aria-label={translate.get('label.playback_position')}
      aria-valuetext={toClockString(shown - start, translate.language)}
      min={start}
      max={end}
      step="any"
      value={shown}
      onChange={({ currentTarget }) => onSeek(currentTarget.valueAsNumber)}
      // Hides the touch from views around the slider, which could take a horizontal drag for a gesture of their own.
      onPointerDown={(event) => event.stopPropagation()}
      onTouchStart={(event) => event.stopPropagation()}
    />
  )
}
