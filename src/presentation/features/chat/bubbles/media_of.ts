import type { MessageMediaProps } from '@/presentation/shared/messages/message_picture'
import type { MessageListChat } from '../message_list/message_list_chat'
import type { PrivateMessageViewModel } from '../models/private_message_view_model'

/** Returns the props that the shared views of pictures, videos and voice messages need. */
export function mediaOf(chat: MessageListChat, message: PrivateMessageViewModel): MessageMediaProps {
  return {
    files: chat.files,
    messageId: message.localId,
    isCovered: message.isCovered,
    onReveal: () => chat.reveal(message),
  }
}
