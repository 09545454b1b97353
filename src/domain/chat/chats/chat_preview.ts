import { encodeMessagePreview } from '../messages/message_preview'
import type { PrivateMessage } from '../messages/private_message'
import { type Chat, chatPreviewMarkers } from './chat'

/** The part of a chat that shows one message. */
export type ChatPreview = Pick<
  Chat,
  | 'typeLocalId'
  | 'lastMessageId'
  | 'previewRevision'
  | 'lastMessage'
  | 'lastMessageStatus'
  | 'lastMessageTime'
>

export const noPreview: ChatPreview = {
  typeLocalId: null,
  lastMessageId: null,
  previewRevision: 0,
  lastMessage: '',
  lastMessageStatus: 'sentSuccess',
  lastMessageTime: 0,
}

export function previewOfMessage(message: PrivateMessage): ChatPreview {
  return {
    typeLocalId: message.id,
    lastMessageId: message.messageId,
    previewRevision: message.revision,
    lastMessage: encodeMessagePreview(message),
    lastMessageStatus: message.status,
    lastMessageTime: message.sentAt,
  }
}

export function previewOfChat(chat: ChatPreview): ChatPreview {
  const { typeLocalId, lastMessageId, previewRevision, lastMessage, lastMessageStatus, lastMessageTime } =
    chat
  return { typeLocalId, lastMessageId, previewRevision, lastMessage, lastMessageStatus, lastMessageTime }
}

/** Whether the preview stands for no message at all, not even for one whose text is hidden. */
export function showsNothing({ typeLocalId, lastMessageId, lastMessage }: ChatPreview): boolean {
  return typeLocalId === null && lastMessageId === null && !hidesText(lastMessage)
}

/** Whether the preview stands for a message without showing its text. */
export function hidesText(lastMessage: string): boolean {
  return lastMessage === chatPreviewMarkers.timed || lastMessage === chatPreviewMarkers.resolving
}

/** Returns a chat that has no messages yet. */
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
