import type { Chat } from '@/domain/entities/chat/chat'
import type { PrivateMessage } from '@/domain/entities/private_messages/private_message'
import { MessagePosition } from '@/domain/value_objects/message_position'
import { encodeMessagePreview } from './message_preview'

/** The chat of a conversation, or a new one, with the message as its preview if that is not older than the present one. */
export function chatMessageProjection(chat: Chat | null, message: PrivateMessage): Chat {
  const { userAccountId, senderId, receiverId, messageId } = message
  const isIncoming = receiverId === userAccountId
  const incomingId = isIncoming && message.ttlSeconds === null ? messageId : null
  const known = {
    headMessageId: MessagePosition.later(chat?.headMessageId ?? null, messageId),
    latestIncomingMessageId: MessagePosition.later(chat?.latestIncomingMessageId ?? null, incomingId),
  }
  if (chat && isOlderThanPreview(message, chat)) return { ...chat, ...known }
  return {
    ...(chat ?? emptyChat(userAccountId, isIncoming ? senderId : receiverId)),
    ...known,
    typeLocalId: message.id,
    lastMessageId: messageId,
    previewRevision: message.revision,
    lastMessage: encodeMessagePreview(message),
    lastMessageStatus: message.status,
    lastMessageTime: message.sentAt,
  }
}

export const noPreview = {
  typeLocalId: null,
  lastMessageId: null,
  previewRevision: 0,
  lastMessage: '',
  lastMessageStatus: 'sentSuccess',
  lastMessageTime: 0,
} as const

/** A chat that shows nothing yet. */
export function emptyChat(userAccountId: string, peerId: string): Chat {
  return {
    userAccountId,
    peerId,
    type: 'privateMessage',
    ...noPreview,
    headMessageId: null,
    projectionVersion: 0,
    latestIncomingMessageId: null,
    deliveredThroughMessageId: null,
    hasPendingDelivery: false,
    historySyncNeeded: false,
    historyRecoveryNeeded: false,
    name: '-',
    unreadMessageCount: 0,
  }
}

/** The order of messages on the screen: of two drafts of the same moment, the one written last. */
export function comparePlaces(a: Place, b: Place): number {
  return MessagePosition.compareHeads(a, b) || Math.sign((a.id ?? 0) - (b.id ?? 0))
}

type Place = Pick<PrivateMessage, 'id' | 'messageId' | 'sentAt'>

export function placeOfPreview({ typeLocalId, lastMessageId, lastMessageTime }: Chat): Place {
  return { id: typeLocalId, messageId: lastMessageId, sentAt: lastMessageTime }
}

function isOlderThanPreview(message: PrivateMessage, chat: Chat): boolean {
  // The clock of this device may have been ahead when the message was written: the server then gives it an earlier
  // place than the one that it had until now.
  const isPreview = message.id !== null && message.id === chat.typeLocalId
  return !isPreview && comparePlaces(message, placeOfPreview(chat)) < 0
}
