import type { SyncConversationHydrate } from '@/application/models/sync/sync_conversation'
import { FormatException } from '@/core/exceptions/format_exception'
import { type Chat, chatPreviewMarkers } from '@/domain/entities/chat/chat'
import { readMessageType } from '@/domain/entities/private_messages/message_type'
import { parseReceivedPayload } from '@/domain/entities/private_messages/payload_message'
import { createPrivateMessage } from '@/domain/entities/private_messages/private_message'
import type { RecoveredChat } from '@/domain/repositories/chat_repository'
import { emptyChat } from '@/domain/services/chat/chat_preview'
import { encodeMessagePreview } from '@/domain/services/chat/message_preview'
import { MessagePosition } from '@/domain/value_objects/message_position'

/** `expectedVersion`: the chat's own when the service was asked. */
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

/** The server knows the message that the chat shows, and yet names an earlier one as the last. */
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
