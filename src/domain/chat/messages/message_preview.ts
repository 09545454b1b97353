import { FormatException } from '@/core/exceptions/format_exception'
import { integer, type JsonReader, object, parseJson, text } from '@/core/json/json_reader'
import { chatPreviewMarkers } from '../chats/chat'
import type { Conversation } from '../chats/conversation'
import { type MessageType, messageTypeValues } from './message_type'
import { payloadToJson, readPayload } from './payload_message'
import { createPrivateMessage, type PrivateMessage } from './private_message'

// The preview of a chat is a whole message, still encrypted, so that the list needs no other rows to show it.

export function encodeMessagePreview(message: PrivateMessage): string {
  // A timed message must not be copied here, because the copy would not expire.
  if ((message.ttlSeconds ?? 0) > 0) return chatPreviewMarkers.timed
  const { senderId, receiverId, messageId, workspaceId, sentAt, revision } = message
  const { content, ...members } = payloadToJson(message.payload)
  const value = message.payload.encryptionType === 'e2ee' ? content : message.payload.content.trim()
  const identity = { senderId, receiverId, messageId, workspaceId, sentAt, revision }
  return JSON.stringify({ ...members, type: message.type, value, ...identity })
}

/**
 * Returns the message of the preview; null if it belongs to another conversation, or if the preview is empty. Throws a
 * `FormatException` for any other text.
 */
export function decodeMessagePreview(
  { accountId, peerId }: Conversation,
  preview: string,
): PrivateMessage | null {
  if (preview === '') return null
  return parseJson(
    preview,
    object((field, json) => {
      const isFromTo = (from: string, to: string) => json.senderId === from && json.receiverId === to
      const isOwn = isFromTo(accountId, peerId)
      if (!isOwn && !isFromTo(peerId, accountId)) return null
      return createPrivateMessage({
        userAccountId: accountId,
        senderId: isOwn ? accountId : peerId,
        receiverId: isOwn ? peerId : accountId,
        messageId: field('messageId', text, null),
        workspaceId: field('workspaceId', text, null),
        type: field('type', typeName),
        payload: readPayload({ ...json, content: json.value }),
        sentAt: field('sentAt', integer, 0),
        revision: field('revision', integer, 0),
        status: 'sentSuccess',
      })
    }),
    'Preview',
  )
}

const typeName: JsonReader<MessageType> = (value, name) => {
  const type = text(value, name)
  if (!isMessageType(type)) throw new FormatException(`${name} doesn't contain a type of message`)
  return type
}

function isMessageType(name: string): name is MessageType {
  return Object.hasOwn(messageTypeValues, name)
}
