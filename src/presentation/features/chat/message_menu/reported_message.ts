import type { MessageType } from '@/domain/chat/messages/message_type'
import type { ReportedMessageType } from '@/domain/help/help_submission'
import type { ReportedMessage } from '@/presentation/shared/help/report_target'
import type { MessageListChat } from '../message_list/message_list_chat'
import type { PrivateMessageViewModel } from '../models/private_message_view_model'
import { canReport } from './menu_actions'

const types: Record<MessageType, ReportedMessageType> = {
  text: 'Text',
  voice: 'Voice',
  image: 'Image',
  video: 'Video',
}

/** Returns the message for a report. If it is edited or disappears meanwhile, it can no longer be reported. */
export function reportedMessage(chat: MessageListChat, message: PrivateMessageViewModel): ReportedMessage {
  const { localId, messageId, revision, senderId: userId, sentAt, type, ttlSeconds } = message
  return {
    type: 'Message',
    userId,
    localId,
    messageId: messageId ?? '',
    revision,
    sentAt,
    messageType: types[type],
    isTimed: (ttlSeconds ?? 0) > 0,
    read: () => {
      const current = chat.state.messages.find((shown) => shown.localId === localId)
      return current?.revision === revision && canReport(current) ? current.payload.content : null
    },
    changes: chat.stream,
  }
}
