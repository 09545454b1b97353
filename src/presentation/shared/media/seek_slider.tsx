import { toClockString } from '@/core/formats/format_duration'
import { useTranslate } from '@/core/texts/translate'

interface SeekSliderProps {
  /** In seconds, as everything here. */
  position: number
  start?: number
  end: number
  onSeek: (position: number) => void
}

/** Where a player is, and the way to another place in it. It looks as the views around it want. */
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
      // To whatever lies below, a finger that goes sideways may mean something else.
      onPointerDown={(event) => event.stopPropagation()}
      onTouchStart={(event) => event.stopPropagation()}
    />
  )
}
