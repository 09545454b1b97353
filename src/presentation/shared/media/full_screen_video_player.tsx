/*
 * Starts one video in the MediaPlayer service and draws a stage, a play button and a scrubber from
 * that player's state. The component itself remembers only whether the video has failed; position,
 * duration and waiting come from the player through a selector that ignores other files. Taps go
 * back to the player as toggle and seek, and its next state redraws the page. With isScoped, an
 * owner object accompanies play and toggle, so that the effects stop or pause the video only while
 * this page was the last to start it.
 */
import PauseRounded from '@mui/icons-material/PauseRounded'
import PlayArrowRounded from '@mui/icons-material/PlayArrowRounded'
import VideocamOffOutlined from '@mui/icons-material/VideocamOffOutlined'
import { Box, CircularProgress, IconButton, Typography } from '@mui/material'
import { useEffect, useRef, useState } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { useIsInFront } from '@/platform/navigation/use_is_in_front'
import { useService } from '@/platform/service_locator/use_service'
import { useCubitState, useEffects } from '@/platform/state_holders/hooks'
import { ActiveVideoSurface } from './active_video_surface'
import { BlackPage } from './black_page'
import { MediaPlayer, type PlayableFile } from './media_player'
import { VideoScrubber } from './video_scrubber'

interface FullScreenVideoPlayerProps {
  video: PlayableFile
  title: string
  /**
   * Pauses the video when the page is covered or the application hidden, and stops it when the page closes. By default
   * it plays on.
   */
  isScoped?: boolean
}

/** Plays one video on a page of its own. */
export function FullScreenVideoPlayer({ video, title, isScoped = false }: FullScreenVideoPlayerProps) {
  const translate = useTranslate()
  const player = useService(MediaPlayer)
  // Null while another file or none is loaded, so the controls then show a paused video at 0
  // rather than the progress of a different file. A failure also leads here, because the player
  // resets its path before it announces the failure.
  const playback = useCubitState(player, (state) => (state.path === video.path ? state : null))
  const [hasFailed, setFailed] = useState(false)
  useEffects(player, (failed) => {
    if (failed === video.path) setFailed(true)
  })
  // Only the identity of this object counts. The ref keeps the one from the first render, so a
  // later change of isScoped has no effect.
  const owner = useRef<object | null>(isScoped ? {} : null).current
  // Holds the first video object. If a parent rendered again with an equal but new object, the
  // effect below would otherwise run its cleanup and stop an owned video.
  const shown = useRef(video).current
  useEffect(() => {
    void player.play(shown, owner)
    return () => {
      if (owner) player.stopOwned(owner)
    }
  }, [player, shown, owner])
  const isInFront = useIsInFront()
  useEffect(() => {
    // Coming back to the front does not resume the video. If the file is still being opened, the
    // player has nothing to pause and stops instead.
    if (owner && !isInFront) player.pauseOwned(owner)
  }, [player, owner, isInFront])

  const isPlaying = playback?.isPlaying ?? false
  const toggle = () => {
    // A tap after a failure is a new attempt: the player has no path by then, so toggle loads the
    // file again.
    setFailed(false)
    void player.toggle(video, owner)
  }
  return (
    <BlackPage title={title}>
      <Box sx={{ height: '100%', display: 'flex', flexDirection: 'column' }}>
        <Box sx={stageStyle} onClick={toggle}>
          {playback && <ActiveVideoSurface fit="contain" />}
          {playback?.isWaiting && <CircularProgress size={36} thickness={3} color="inherit" />}
          {hasFailed && (
            <Box sx={{ padding: '24px', textAlign: 'center' }}>
              <VideocamOffOutlined sx={{ fontSize: 48, opacity: 0.7 }} />
              <Typography sx={{ marginTop: '12px' }}>{translate.get('errors.video_load_failed')}</Typography>
            </Box>
          )}
        </Box>
        <Box dir="ltr" sx={controlsStyle}>
          <IconButton
            color="inherit"
            aria-label={translate.get(isPlaying ? 'media.video.pause' : 'media.video.play')}
            onClick={toggle}
          >
            {isPlaying ? <PauseRounded fontSize="large" /> : <PlayArrowRounded fontSize="large" />}
          </IconButton>
          <VideoScrubber
            position={playback?.position ?? 0}
            end={playback?.duration ?? 0}
            onSeek={(position) => player.seek(video.path, position)}
          />
        </Box>
      </Box>
    </BlackPage>
  )
}

/**
 * Without minHeight 0, the flex item could refuse to shrink below its content and push the
 * controls off the page.
 */
const stageStyle = {
  position: 'relative',
  flex: 1,
  minHeight: 0,
  display: 'grid',
  placeItems: 'center',
  // Keeps the spinner in front of the video, which is positioned absolutely.
  '& > .MuiCircularProgress-root': { zIndex: 1 },
} as const

const controlsStyle = {
  display: 'flex',
  alignItems: 'center',
  gap: '4px',
  padding: '4px 20px calc(8px + env(safe-area-inset-bottom)) 8px',
  minHeight: 64,
} as const
