import { FormatException } from '@/core/exceptions/format_exception'
import { type Chat, chatPreviewMarkers } from '@/domain/chat/chats/chat'
import { emptyChat } from '@/domain/chat/chats/chat_preview'
import type { RecoveredChat } from '@/domain/chat/chats/chat_repository'
import { MessagePosition } from '@/domain/chat/messages/message_position'
import { encodeMessagePreview } from '@/domain/chat/messages/message_preview'
import { readMessageType } from '@/domain/chat/messages/message_type'
import { parseReceivedPayload } from '@/domain/chat/messages/payload_message'
import { createPrivateMessage } from '@/domain/chat/messages/private_message'
import type { SyncConversationHydrate } from './models/sync_conversation'

/** Makes a chat from the service's summary. `expectedVersion`: the stored chat's version when the service was asked. */
export function inboxChat(
  accountId: string,
  conversation: SyncConversationHydrate,
  expectedVersion: number,
): RecoveredChat {
  const { withId: peerId, lastMessageDeleted, previewIncomplete, ordinaryHistoryHead } = conversation
  return {
    expectedVersion,
    ...(ordinaryHistoryHead !== undefined && !previewIncomplete && { ordinaryHead: ordinaryHistoryHead }),
    chat: {
      ...emptyChat(accountId, peerId),
      lastMessageId: lastMessageDeleted ? null : conversation.lastMessageId,
      headMessageId: conversation.storedHeadId ?? conversation.lastMessageId,
      previewRevision: conversation.revision,
      latestIncomingMessageId: conversation.lastIncomingMessageId,
      deliveredThroughMessageId: conversation.deliveredThroughMessageId,
      hasPendingDelivery: conversation.hasPendingDelivery,
      lastMessage: lastMessageDeleted ? '' : preview(accountId, conversation),
      lastMessageTime: conversation.lastMessageDateTime,
    },
  }
}

/** Returns true if the server must know the message that the chat shows, but names an earlier one as the last. */
export function showsRemovedMessage({ lastMessageId }: Chat, told: Chat | undefined): boolean {
  if (lastMessageId === null || !told) return false
  const { later } = MessagePosition
  const isKnown = later(told.headMessageId, lastMessageId) === told.headMessageId
  return (
    isKnown &&
    lastMessageId !== told.lastMessageId &&
    later(told.lastMessageId, lastMessageId) === lastMessageId
  )
}

function preview(accountId: string, conversation: SyncConversationHydrate): string {
  const { withId: peerId, senderUserId: senderId, lastMessageId: messageId, lastMessage } = conversation
  if (conversation.hasTimed) return chatPreviewMarkers.timed
  if (conversation.previewIncomplete) return chatPreviewMarkers.resolving
  if (senderId === null || messageId === null || lastMessage === '') return ''
  if (senderId !== accountId && senderId !== peerId) throw new FormatException('Invalid preview participant')
  return encodeMessagePreview(
    createPrivateMessage({
      userAccountId: accountId,
      messageId,
      workspaceId: conversation.workspaceId,
      senderId,
      receiverId: senderId === accountId ? peerId : accountId,
      type: readMessageType(conversation.type),
      payload: parseReceivedPayload(lastMessage),
      sentAt: conversation.lastMessageDateTime,
      status: 'sentSuccess',
      revision: conversation.revision,
    }),
  )
}
