import type { MessageMediaProps } from '@/presentation/shared/messages/message_picture'
import type { ListedChat } from '../message_list/listed_chat'
import type { PrivateMessageViewModel } from '../models/private_message_view_model'

/** What the shared views of a message's file need to know of it. */
export function mediaOf(chat: ListedChat, message: PrivateMessageViewModel): MessageMediaProps {
  return {
    files: chat.files,
    messageId: message.localId,
    isCovered: message.isCovered,
    onReveal: () => chat.reveal(message),
  }
}
