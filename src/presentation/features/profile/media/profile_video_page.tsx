import { toSendDateTimeFormated } from '@/core/formats/format_date'
import { useTranslate } from '@/core/texts/translate'
import type { PrivateMessage } from '@/domain/chat/messages/private_message'
import { useCubitState } from '@/platform/state_holders/hooks'
import { useCloseWhen } from '@/presentation/shared/dialogs/use_close_when'
import { FullScreenVideoPlayer } from '@/presentation/shared/media/full_screen_video_player'
import type { MessageFile } from '@/presentation/shared/messages/message_files_cubit'
import type { ProfileMediaCubit } from './profile_media_cubit'

interface ProfileVideoPageProps {
  cubit: ProfileMediaCubit
  message: PrivateMessage
  file: MessageFile
}

/** Plays a video of a profile. The page closes when the message is deleted or expires. */
export function ProfileVideoPage({ cubit, message, file: { path, media } }: ProfileVideoPageProps) {
  const { language } = useTranslate()
  const isGone = useCubitState(
    cubit,
    ({ tabs }) => !tabs.video.messages.some((other) => other.message.id === message.id),
  )
  useCloseWhen(isGone)
  return (
    <FullScreenVideoPlayer
      isScoped
      video={{ path, fileKey: media.fileKey }}
      title={toSendDateTimeFormated(new Date(message.sentAt), language)}
    />
  )
}
