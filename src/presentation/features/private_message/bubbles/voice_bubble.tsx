import LocalFireDepartmentRounded from '@mui/icons-material/LocalFireDepartmentRounded'
import { toClockString } from '@/core/extensions/media_formats'
import { useTranslate } from '@/core/texts/translate'
import type { VoiceMessage } from '@/domain/entities/media/media_message'
import { useBlocState } from '@/platform/bloc/hooks'
import { useService } from '@/platform/service_locator/use_service'
import { AudioPlayerWidget } from '@/presentation/shared/media/audio_player_widget'
import { MediaPlayer } from '@/presentation/shared/media/media_player'
import { VoiceButton, VoiceRow } from '@/presentation/shared/media/voice_row'
import { VoiceTransferRow } from '@/presentation/shared/media/voice_transfer_row'
import { VoiceWaveform } from '@/presentation/shared/media/voice_waveform'
import type { ListedChat } from '../message_list/listed_chat'
import type { PrivateMessageViewModel } from '../models/private_message_view_model'
import { RevealTimedFileMessageEvent } from '../private_message_event'
import { MessageFooter } from './message_footer'

interface VoiceBubbleProps {
  chat: ListedChat
  message: PrivateMessageViewModel
  media: VoiceMessage
}

export function VoiceBubble(props: VoiceBubbleProps) {
  return (
    <div className="voice">
      <Voice {...props} />
      <MessageFooter message={props.message} />
    </div>
  )
}

function Voice({ chat, message, media }: VoiceBubbleProps) {
  const translate = useTranslate()
  const player = useService(MediaPlayer)
  const { localId, isCovered } = message
  const file = useBlocState(chat.files, (files) => files.get(localId))
  if (!file) return null
  const { path } = file
  const { duration: seconds, size } = media
  const voice = { path, fileKey: file.media.fileKey, seconds }
  if (file.status !== 'done')
    return (
      <VoiceTransferRow
        path={path}
        file={{ ...file, size }}
        onStart={() => chat.files.transfer(localId)}
        onCancel={() => chat.files.cancel(localId)}
      />
    )
  if (!isCovered) return <AudioPlayerWidget {...voice} />
  const reveal = () => {
    chat.add(new RevealTimedFileMessageEvent(message))
    void player.play(voice)
  }
  return (
    <VoiceRow
      button={
        <VoiceButton
          label={translate.get('label.play_voice')}
          icon={<LocalFireDepartmentRounded />}
          onTap={reveal}
        />
      }
      right={toClockString(seconds, translate.language)}
    >
      <VoiceWaveform seed={path} />
    </VoiceRow>
  )
}
