import { styled } from '@mui/material/styles'
import { toClockString } from '@/core/formats/format_duration'
import { useTranslate } from '@/core/texts/translate'
import { LeftToRight } from '@/core/theme/app_theme_provider'
import { white } from '@/core/theme/colors'
import { SteadyNumbers } from '@/presentation/shared/feedback/steady_numbers'
import { SeekSlider } from './seek_slider'

interface VideoScrubberProps {
  /** All times are in seconds. */
  position: number
  start?: number
  end: number
  onSeek: (position: number) => void
}

/** Shows the position within a part of a video, and lets the user change it. Empty while the length is unknown. */
export function VideoScrubber({ position, start = 0, end, onSeek }: VideoScrubberProps) {
  const { language } = useTranslate()
  const played = Math.min(Math.max(0, position - start), Math.max(0, end - start))
  return (
    <LeftToRight>
      <Scrubber style={{ '--played': `${(100 * played) / (end - start)}%` }}>
        {end > start && (
          <>
            <SteadyNumbers text={toClockString(played, language)} />
            <SeekSlider position={position} start={start} end={end} onSeek={onSeek} />
            <SteadyNumbers text={toClockString(end - start, language)} />
          </>
        )}
      </Scrubber>
    </LeftToRight>
  )
}

const Scrubber = styled('div')<{ style: { '--played': string } }>(({ theme }) => ({
  ...theme.typography.labelMedium,
  flex: 1,
  display: 'flex',
  alignItems: 'center',
  gap: 10,
  minWidth: 0,
  height: 48,
  color: white(0.7),
  '& input': {
    flex: 1,
    minWidth: 0,
    height: 48,
    margin: 0,
    appearance: 'none',
    background: 'none',
    cursor: 'pointer',
    outline: 'none',
    '&::-webkit-slider-runnable-track': {
      height: 3,
      borderRadius: 2,
      background: `linear-gradient(to right, ${white(1)} var(--played), ${white(0.24)} var(--played))`,
    },
    '&::-webkit-slider-thumb': {
      appearance: 'none',
      width: 14,
      height: 14,
      marginTop: -5.5,
      borderRadius: '50%',
      backgroundColor: white(1),
    },
    '&:focus-visible::-webkit-slider-thumb': { boxShadow: `0 0 0 8px ${white(0.24)}` },
  },
}))
