import { styled } from '@mui/material/styles'
import { type CSSProperties, useEffect, useState } from 'react'
import { VideoProcessingService } from '@/application/media/video_processing_service'
import { toClockString } from '@/core/formats/format_duration'
import { useTranslate } from '@/core/texts/translate'
import { LeftToRight } from '@/core/theme/app_theme_provider'
import { black, white } from '@/core/theme/colors'
import { addressToShow } from '@/platform/files/address_to_show'
import { useService } from '@/platform/service_locator/use_service'

const frameCount = 10
const frameSide = 120

export interface VideoRange {
  /** In seconds. */
  readonly start: number
  readonly end: number
}

interface TrimStripProps {
  video: Blob
  /** How long the whole video is. */
  seconds: number
  range: VideoRange
  position: number
  /** `moved` is the new position of the handle that the user is dragging. */
  onChanged: (range: VideoRange, moved: number) => void
}

/** Shows frames of a video, with a handle at each end of the chosen part. */
export function TrimStrip({ video, seconds, range, position, onChanged }: TrimStripProps) {
  const translate = useTranslate()
  const frames = useFrames(video, seconds)
  const { start, end } = range
  const share = (time: number) => `${(100 * time) / seconds}%`
  const place = { '--start': share(start), '--end': share(end), '--now': share(position) }
  const handle = (label: string, value: number, change: (to: number) => void) => (
    <input
      type="range"
      dir="ltr"
      aria-label={label}
      aria-valuetext={toClockString(value, translate.language)}
      min={0}
      max={seconds}
      step={seconds / 1000}
      value={value}
      onChange={({ currentTarget }) => change(currentTarget.valueAsNumber)}
    />
  )
  return (
    <LeftToRight>
      <Strip style={place as CSSProperties}>
        <div className="frames">
          {Array.from({ length: frameCount }, (_, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: the index is the frame's place in the video
            <span key={index}>{frames[index] && <img src={frames[index]} alt="" draggable={false} />}</span>
          ))}
        </div>
        <div className="chosen" />
        <div className="now" />
        {handle(translate.get('label.video_start'), start, (to) => {
          const moved = Math.min(to, end)
          onChanged({ start: moved, end }, moved)
        })}
        {handle(translate.get('label.video_end'), end, (to) => {
          const moved = Math.max(to, start)
          onChanged({ start, end: moved }, moved)
        })}
      </Strip>
    </LeftToRight>
  )
}

/** Returns the URLs of the frames, which are drawn one after the other. */
function useFrames(video: Blob, seconds: number): readonly string[] {
  const videos = useService(VideoProcessingService)
  const [frames, setFrames] = useState<readonly string[]>([])
  useEffect(() => {
    const urls: string[] = []
    let isShown = true
    const times = Array.from({ length: frameCount }, (_, index) => ((index + 0.5) * seconds) / frameCount)
    const draw = async () => {
      for await (const frame of videos.drawFrames(video, times, frameSide)) {
        if (!isShown) return
        urls.push(frame ? addressToShow(frame) : '')
        setFrames([...urls])
      }
    }
    // The strip can be used without its pictures.
    draw().catch(() => {})
    return () => {
      isShown = false
      for (const url of urls) URL.revokeObjectURL(url)
    }
  }, [videos, video, seconds])
  return frames
}

const handleWidth = 16

const Strip = styled('div')({
  position: 'relative',
  height: 56,
  margin: `0 ${handleWidth}px`,
  '& .frames': {
    position: 'absolute',
    inset: 0,
    display: 'flex',
    overflow: 'hidden',
    backgroundColor: white(0.12),
    '& span': { flex: 1, minWidth: 0 },
    '& img': { display: 'block', width: '100%', height: '100%', objectFit: 'cover' },
  },
  // Dims everything outside of the chosen part.
  '& .chosen': {
    position: 'absolute',
    inset: '0 calc(100% - var(--end)) 0 var(--start)',
    boxShadow: `0 0 0 100vw ${black(0.6)}`,
    clipPath: 'inset(0 -100vw)',
    borderBlock: `3px solid ${white(1)}`,
  },
  '& .now': {
    position: 'absolute',
    top: 0,
    bottom: 0,
    left: 'var(--now)',
    width: 2,
    backgroundColor: white(0.9),
  },
  // Two sliders lie over each other; only their handles can be touched.
  '& input': {
    position: 'absolute',
    inset: `0 -${handleWidth}px`,
    width: `calc(100% + ${2 * handleWidth}px)`,
    height: '100%',
    margin: 0,
    appearance: 'none',
    background: 'none',
    pointerEvents: 'none',
    outline: 'none',
    '&::-webkit-slider-thumb': {
      appearance: 'none',
      width: handleWidth,
      height: 56,
      borderRadius: '6px 0 0 6px',
      background: `linear-gradient(${black(0.6)}, ${black(0.6)}) center / 2px 20px no-repeat ${white(1)}`,
      pointerEvents: 'auto',
      cursor: 'ew-resize',
    },
    '&:focus-visible::-webkit-slider-thumb': { boxShadow: `0 0 0 3px ${white(0.5)}` },
  },
  // Each handle is outside of the chosen part.
  '& input:first-of-type': { right: 0, width: `calc(100% + ${handleWidth}px)` },
  '& input:last-of-type': {
    left: 0,
    width: `calc(100% + ${handleWidth}px)`,
    '&::-webkit-slider-thumb': { borderRadius: '0 6px 6px 0' },
  },
})
