import FullscreenRounded from '@mui/icons-material/FullscreenRounded'
import PlayArrowRounded from '@mui/icons-material/PlayArrowRounded'
import { CircularProgress } from '@mui/material'
import { toSendDateTimeFormated } from '@/core/formats/format_date'
import { toClockString } from '@/core/formats/format_duration'
import { useTranslate } from '@/core/texts/translate'
import { selectedDuration, type VideoMessage } from '@/domain/media/media_message'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { useIsInFront } from '@/platform/navigation/use_is_in_front'
import { useService } from '@/platform/service_locator/use_service'
import { useCubitState, useEffects } from '@/platform/state_holders/hooks'
import { useCloseWhen } from '@/presentation/shared/dialogs/use_close_when'
import { SnackBarHelper } from '@/presentation/shared/feedback/snack_bar_helper'
import { SteadyNumbers } from '@/presentation/shared/feedback/steady_numbers'
import { ActiveVideoSurface } from '@/presentation/shared/media/active_video_surface'
import { FullScreenVideoPlayer } from '@/presentation/shared/media/full_screen_video_player'
import { MediaPlayer, type PlayableFile } from '@/presentation/shared/media/media_player'
import type { MessageFile } from '@/presentation/shared/messages/message_files_cubit'
import { MessagePicture } from '@/presentation/shared/messages/message_picture'
import type { MessageListChat } from '../message_list/message_list_chat'
import type { PrivateMessageViewModel } from '../models/private_message_view_model'
import { MediaFrame } from './media_frame'
import { mediaOf } from './media_of'

interface VideoBubbleProps {
  chat: MessageListChat
  message: PrivateMessageViewModel
  media: VideoMessage
}

export function VideoBubble({ chat, message, media }: VideoBubbleProps) {
  const { language } = useTranslate()
  const player = useService(MediaPlayer)
  const isDone = useCubitState(chat.files, (files) => files.get(message.localId)?.status === 'done')
  const shared = mediaOf(chat, message)
  const seconds = selectedDuration(media)
  const reveal = () => {
    shared.onReveal()
    const file = chat.files.state.get(message.localId)
    if (file) void player.play(playableOf(file))
  }
  return (
    <MediaFrame message={message} size={media}>
      {(fit) => (
        <>
          <MessagePicture {...shared} onReveal={reveal} blurHash={media.blurHash} fit={fit}>
            {(file) => (
              <VideoControls chat={chat} message={message} video={playableOf(file)} seconds={seconds} />
            )}
          </MessagePicture>
          {!isDone && seconds > 0 && <span className="clock">{toClockString(seconds, language)}</span>}
        </>
      )}
    </MediaFrame>
  )
}

const playableOf = ({ path, media }: MessageFile): PlayableFile => ({ path, fileKey: media.fileKey })

interface VideoControlsProps extends Pick<VideoBubbleProps, 'chat' | 'message'> {
  video: PlayableFile
  seconds: number
}

/** Plays the video inside its bubble. A double tap, or the button in the corner, opens it in full screen. */
function VideoControls({ chat, message, video, seconds }: VideoControlsProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const player = useService(MediaPlayer)
  const playback = useCubitState(player, (state) => (state.path === video.path ? state : null))
  const isInFront = useIsInFront()
  useEffects(player, (failed) => {
    // The full-screen page shows this error itself.
    if (failed !== video.path || !isInFront) return
    SnackBarHelper.show(translate.get('errors.video_load_failed'), { type: 'error' })
  })
  const { isPlaying = false, isWaiting = false, position = 0, duration = 0 } = playback ?? {}
  const open = () => void navigator.push(() => <VideoPage chat={chat} message={message} video={video} />)
  const left = Math.max(0, (duration || seconds) - position)
  return (
    <>
      {playback && <ActiveVideoSurface fit="cover" />}
      <button
        type="button"
        className="open"
        data-main
        data-playing={isPlaying}
        tabIndex={-1}
        aria-label={translate.get(isPlaying ? 'media.video.pause' : 'media.video.play')}
        onClick={() => player.toggle(video)}
        onDoubleClick={open}
      >
        <span className="sign">
          {isWaiting ? <CircularProgress size={28} color="inherit" /> : <PlayArrowRounded />}
        </span>
      </button>
      <span className="clock">
        <SteadyNumbers text={toClockString(left, translate.language)} />
      </span>
      <button
        type="button"
        className="expand"
        tabIndex={-1}
        aria-label={translate.get('media.video.full_screen')}
        onClick={open}
      >
        <FullscreenRounded />
      </button>
      {playback && duration > 0 && (
        <span className="progress" style={{ transform: `scaleX(${Math.min(1, position / duration)})` }} />
      )}
    </>
  )
}

/**
 * The video in full screen. Closes when its message leaves the list, for example because it was deleted or has expired.
 */
function VideoPage({ chat, message, video }: Omit<VideoControlsProps, 'seconds'>) {
  const { language } = useTranslate()
  const isGone = useCubitState(
    chat,
    ({ messages }) => !messages.some(({ localId }) => localId === message.localId),
  )
  useCloseWhen(isGone)
  return (
    <FullScreenVideoPlayer video={video} title={toSendDateTimeFormated(new Date(message.sentAt), language)} />
  )
}
