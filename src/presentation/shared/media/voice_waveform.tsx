import { useMemo } from 'react'
import { useElementWidth } from '@/presentation/shared/layout/use_element_width'
import { waveformOf } from './waveform'

const height = 28
const distance = 4

/** The waveform of a voice, with as many bars as fit. `progress`, from 0 to 1, is how much of it is coloured. */
export function VoiceWaveform({ seed, progress = 0 }: { seed: string; progress?: number }) {
  const [room, width] = useElementWidth<HTMLDivElement>()
  const count = Math.floor(width / distance)
  const bars = useMemo(
    () =>
      waveformOf(seed, count)
        .map((bar, index) => {
          const half = (bar * (height - 3)) / 2
          return `M${index * distance + 2} ${height / 2 - half}v${2 * half}`
        })
        .join(''),
    [seed, count],
  )
  return (
    <div ref={room} className="waveform">
      <svg aria-hidden width={count * distance} height={height}>
        <path d={bars} />
      </svg>
      {progress > 0 && (
        <svg
          aria-hidden
          className="heard"
          width={count * distance}
          height={height}
          style={{ clipPath: `inset(0 ${(1 - progress) * 100}% 0 0)` }}
        >
          <path d={bars} />
        </svg>
      )}
    </div>
  )
}
