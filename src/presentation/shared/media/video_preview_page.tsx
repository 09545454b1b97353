import ErrorOutlineRounded from '@mui/icons-material/ErrorOutlineRounded'
import PlayArrowRounded from '@mui/icons-material/PlayArrowRounded'
import VideocamOffOutlined from '@mui/icons-material/VideocamOffOutlined'
import { Box, Button, CircularProgress, Typography } from '@mui/material'
import { useEffect, useRef, useState } from 'react'
import type { VideoSelection } from '@/application/chat/files/send_media_message_use_case'
import { VideoProcessingService } from '@/application/media/video_processing_service'
import { toClockString } from '@/core/formats/format_duration'
import { toFileSizeString } from '@/core/formats/format_size'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import { black, white } from '@/core/theme/colors'
import { largestUpload } from '@/domain/media/file_limits'
import { estimateSize, isLongEnough, type VideoMetadata } from '@/domain/media/video_plan'
import type { AppNavigator } from '@/platform/navigation/navigator'
import { useClose } from '@/platform/navigation/navigator_view'
import { useService } from '@/platform/service_locator/use_service'
import { SteadyNumbers } from '@/presentation/shared/feedback/steady_numbers'
import { useObjectUrl } from '@/presentation/shared/pictures/use_object_url'
import { BlackPage } from './black_page'
import { MediaPlayer } from './media_player'
import { TrimStrip, type VideoRange } from './trim_strip'
import { VideoScrubber } from './video_scrubber'

/** Lets the user watch a picked video and choose the part to send. Closes with that part, or with undefined. */
export function VideoPreviewPage({ video }: { video: File }) {
  const translate = useTranslate()
  const close = useClose<VideoSelection>()
  const { facts, hasFailed, fail } = useFacts(video)
  const [range, setRange] = useState<VideoRange | null>(null)
  const chosen = range ?? { start: 0, end: facts?.seconds ?? 0 }
  const refusal = facts && findRefusal(facts, chosen)

  const send = () => {
    if (facts) close({ ...chosen, width: facts.width, height: facts.height })
  }
  return (
    <BlackPage title={video.name || translate.get('label.chat_video')}>
      <Box sx={{ height: '100%', display: 'flex', flexDirection: 'column' }}>
        {hasFailed ? (
          <Box sx={{ flex: 1, display: 'grid', placeContent: 'center', justifyItems: 'center', gap: '12px' }}>
            <VideocamOffOutlined sx={{ fontSize: 48, opacity: 0.7 }} />
            <Typography>{translate.get('errors.video_load_failed')}</Typography>
          </Box>
        ) : facts ? (
          <Chooser video={video} facts={facts} range={chosen} onChanged={setRange} onFailed={fail} />
        ) : (
          <CircularProgress color="inherit" sx={{ margin: 'auto' }} />
        )}
        <Box sx={{ padding: '0 16px calc(16px + env(safe-area-inset-bottom))' }}>
          <Box sx={{ display: 'grid', placeItems: 'center', minHeight: 48 }}>
            {facts && !hasFailed && <Summary facts={facts} range={chosen} refusal={refusal} />}
          </Box>
          <Box sx={{ display: 'flex', gap: '12px' }}>
            <Button fullWidth color="inherit" onClick={() => close()}>
              {translate.get('label.cancel')}
            </Button>
            <Button
              fullWidth
              variant="filled"
              disabled={!facts || hasFailed || refusal !== null}
              onClick={send}
            >
              {translate.get('label.send')}
            </Button>
          </Box>
        </Box>
      </Box>
    </BlackPage>
  )
}

VideoPreviewPage.show = (navigator: AppNavigator, video: File) =>
  navigator.push<VideoSelection>(() => <VideoPreviewPage video={video} />)

function findRefusal(facts: VideoMetadata, { start, end }: VideoRange): TextKey | null {
  if (facts.losesSound) return 'errors.video_sound_lost'
  if (!isLongEnough(end - start)) return 'errors.video_too_short'
  return estimateSize(facts, end - start) > largestUpload ? 'errors.video_too_long' : null
}

function useFacts(video: Blob) {
  const videos = useService(VideoProcessingService)
  const [facts, setFacts] = useState<VideoMetadata | null>(null)
  const [hasFailed, setFailed] = useState(false)
  useEffect(() => {
    videos.probe(video).then(setFacts, () => setFailed(true))
  }, [videos, video])
  return { facts, hasFailed, fail: () => setFailed(true) }
}

interface SummaryProps {
  facts: VideoMetadata
  range: VideoRange
  refusal: TextKey | null
}

/** Shows how long and how large the chosen part is, or why it cannot be sent. */
function Summary({ facts, range, refusal }: SummaryProps) {
  const translate = useTranslate()
  if (refusal) {
    return (
      <Typography
        role="alert"
        variant="bodyMedium"
        sx={({ roles }) => ({ display: 'flex', alignItems: 'center', gap: '8px', color: roles.error })}
      >
        <ErrorOutlineRounded fontSize="small" />
        {translate.get(refusal)}
      </Typography>
    )
  }
  const { language } = translate
  const seconds = range.end - range.start
  const lengths = `${toClockString(seconds, language)} / ${toClockString(facts.seconds, language)}`
  return (
    <Typography variant="bodyMedium" dir="ltr" sx={{ color: white(0.8) }}>
      <SteadyNumbers text={`${lengths} • ~${toFileSizeString(estimateSize(facts, seconds), language)}`} />
    </Typography>
  )
}

interface ChooserProps {
  video: Blob
  facts: VideoMetadata
  range: VideoRange
  onChanged: (range: VideoRange) => void
  /** Called if this browser cannot show the video. */
  onFailed: () => void
}

function Chooser({ video, facts, range, onChanged, onFailed }: ChooserProps) {
  const translate = useTranslate()
  const url = useObjectUrl(video)
  const player = useService(MediaPlayer)
  useEffect(() => player.pause(), [player])
  const element = useRef<HTMLVideoElement>(null)
  const [isPlaying, setPlaying] = useState(false)
  const [position, setPosition] = useState(0)

  const seek = (to: number) => {
    if (element.current) element.current.currentTime = to
    setPosition(to)
  }
  const toggle = () => {
    const { current: shown } = element
    if (!shown) return
    if (!shown.paused) return shown.pause()
    if (shown.currentTime < range.start || shown.currentTime >= range.end - 0.1) seek(range.start)
    shown.play().catch(() => setPlaying(false))
  }
  const follow = () => {
    const { current: shown } = element
    if (!shown) return
    if (!shown.paused && shown.currentTime >= range.end) shown.pause()
    setPlaying(!shown.paused)
    setPosition(shown.currentTime)
  }
  return (
    <>
      <Box sx={stageStyle}>
        {url && (
          // biome-ignore lint/a11y/useMediaCaption: it is the user's own video, for which there are no captions
          <video
            ref={element}
            src={url}
            playsInline
            onTimeUpdate={follow}
            onPlay={follow}
            onPause={follow}
            onError={onFailed}
            // If the browser does not support the codec of the pictures, it plays only the sound.
            onLoadedMetadata={({ currentTarget }) => currentTarget.videoWidth === 0 && onFailed()}
          />
        )}
        <button
          type="button"
          aria-label={translate.get(isPlaying ? 'media.video.pause' : 'media.video.play')}
          data-playing={isPlaying}
          onClick={toggle}
        >
          <PlayArrowRounded />
        </button>
      </Box>
      <Box sx={{ padding: '4px 16px' }}>
        <VideoScrubber position={position} {...range} onSeek={seek} />
        <TrimStrip
          video={video}
          seconds={facts.seconds}
          range={range}
          position={position}
          onChanged={(next, moved) => {
            element.current?.pause()
            onChanged(next)
            seek(moved)
          }}
        />
      </Box>
    </>
  )
}

const stageStyle = {
  position: 'relative',
  flex: 1,
  minHeight: 0,
  '& video': { position: 'absolute', inset: 0, width: '100%', height: '100%', objectFit: 'contain' },
  '& button': {
    position: 'absolute',
    inset: 0,
    display: 'grid',
    placeItems: 'center',
    border: 0,
    color: 'inherit',
    background: 'none',
    cursor: 'pointer',
    '& svg': {
      boxSizing: 'content-box',
      padding: '12px',
      fontSize: 40,
      borderRadius: '50%',
      backgroundColor: black(0.5),
      transition: 'opacity 160ms',
    },
    '&[data-playing="true"] svg': { opacity: 0 },
  },
} as const
