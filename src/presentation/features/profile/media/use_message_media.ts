import type { PrivateMessage } from '@/domain/chat/messages/private_message'
import { useCubitState } from '@/platform/state_holders/hooks'
import type { MessageMediaProps } from '@/presentation/shared/messages/message_picture'
import type { ProfileMediaCubit } from './profile_media_cubit'

/** Returns the props for views that show the file of a message. */
export function useMessageMedia(cubit: ProfileMediaCubit, message: PrivateMessage): MessageMediaProps {
  const canBeSeen = useCubitState(cubit, () => cubit.canBeSeen(message))
  return {
    files: cubit.files,
    messageId: message.id ?? -1,
    isCovered: !canBeSeen,
    onReveal: () => void cubit.reveal(message),
  }
}
