import PauseRounded from '@mui/icons-material/PauseRounded'
import PlayArrowRounded from '@mui/icons-material/PlayArrowRounded'
import { CircularProgress } from '@mui/material'
import { toClockString } from '@/core/formats/format_duration'
import { useTranslate } from '@/core/texts/translate'
import { useService } from '@/platform/service_locator/use_service'
import { useCubitState, useEffects } from '@/platform/state_holders/hooks'
import { SnackBarHelper } from '@/presentation/shared/feedback/snack_bar_helper'
import { MediaPlayer, type PlayableFile } from './media_player'
import { SeekSlider } from './seek_slider'
import { VoiceRow, VoiceRowButton } from './voice_row'
import { VoiceWaveform } from './voice_waveform'

/** Plays a voice message, and shows the position while this is the loaded file. */
export function AudioPlayerWidget({ path, fileKey, seconds }: Required<PlayableFile>) {
  const translate = useTranslate()
  const player = useService(MediaPlayer)
  const playback = useCubitState(player, (state) => (state.path === path ? state : null))
  useEffects(player, (failed) => {
    if (failed === path) SnackBarHelper.show(translate.get('errors.file_damaged'), { type: 'error' })
  })
  const { isPlaying = false, isWaiting = false, position = 0 } = playback ?? {}
  const duration = playback?.duration || seconds
  const clock = (time: number) => toClockString(time, translate.language)
  return (
    <VoiceRow
      button={
        <VoiceRowButton
          label={translate.get(isPlaying ? 'label.pause' : 'label.play_voice')}
          icon={
            isWaiting ? (
              <CircularProgress size={22} color="inherit" />
            ) : isPlaying ? (
              <PauseRounded />
            ) : (
              <PlayArrowRounded />
            )
          }
          onTap={() => player.toggle({ path, fileKey, seconds })}
        />
      }
      left={clock(position)}
      right={clock(duration)}
      isActive={playback !== null}
    >
      <VoiceWaveform seed={path} progress={duration > 0 ? Math.min(1, position / duration) : 0} />
      {playback && (
        <SeekSlider position={position} end={duration} onSeek={(time) => player.seek(path, time)} />
      )}
    </VoiceRow>
  )
}
