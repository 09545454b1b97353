import ErrorOutlineRounded from '@mui/icons-material/ErrorOutlineRounded'
import LocalFireDepartmentRounded from '@mui/icons-material/LocalFireDepartmentRounded'
import { Typography } from '@mui/material'
import { toClockString } from '@/core/formats/format_duration'
import { useTranslate } from '@/core/texts/translate'
import { useService } from '@/platform/service_locator/use_service'
import { useCubitState } from '@/platform/state_holders/hooks'
import { useAimedAt } from '@/platform/taps/use_aimed_at'
import { AudioPlayerWidget } from '@/presentation/shared/media/audio_player_widget'
import { MediaPlayer, type PlayableFile } from '@/presentation/shared/media/media_player'
import { VoiceRow, VoiceRowButton } from '@/presentation/shared/media/voice_row'
import { VoiceTransferRow } from '@/presentation/shared/media/voice_transfer_row'
import { VoiceWaveform } from '@/presentation/shared/media/voice_waveform'
import type { MessageMediaProps } from './message_picture'

/** Shows the voice of a message: its transfer, then the player. A timed voice has to be revealed first. */
export function MessageVoice({ files, messageId, isCovered, onReveal }: MessageMediaProps) {
  const file = useCubitState(files, (all) => all.get(messageId))
  if (file === null) return <DamagedVoice />
  if (file?.media.type !== 'voice') return null
  const { path, media } = file
  if (file.status !== 'done') {
    return (
      <VoiceTransferRow
        path={path}
        file={{ ...file, size: media.size }}
        onStart={() => files.transfer(messageId)}
        onCancel={() => files.cancel(messageId)}
      />
    )
  }
  const voice = { path, fileKey: media.fileKey, seconds: media.duration }
  return isCovered ? <CoveredVoice {...voice} onReveal={onReveal} /> : <AudioPlayerWidget {...voice} />
}

/** A timed voice that is revealed by playing it. If it was received, its time begins then. */
function CoveredVoice({ onReveal, ...voice }: Required<PlayableFile> & { onReveal: () => void }) {
  const translate = useTranslate()
  const player = useService(MediaPlayer)
  const reveal = () => {
    onReveal()
    void player.play(voice)
  }
  return (
    <VoiceRow
      button={
        <VoiceRowButton
          // The button that cancels the transfer was in this place before: a tap that was meant for it must not reveal
          // the voice.
          ref={useAimedAt()}
          label={translate.get('label.play_voice')}
          icon={<LocalFireDepartmentRounded />}
          onTap={reveal}
        />
      }
      right={toClockString(voice.seconds, translate.language)}
    >
      <VoiceWaveform seed={voice.path} />
    </VoiceRow>
  )
}

function DamagedVoice() {
  const translate = useTranslate()
  return (
    <Typography variant="bodySmall" dir="auto" sx={{ display: 'flex', alignItems: 'center', gap: 1 }}>
      <ErrorOutlineRounded />
      {translate.get('errors.file_damaged')}
    </Typography>
  )
}
