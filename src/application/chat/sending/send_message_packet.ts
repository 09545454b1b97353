import type { SendPacket } from '@/application/socket/send_transport'
import type { JsonRecord } from '@/core/json/json_reader'
import { payloadToJsonText } from '@/domain/chat/messages/payload_message'
import type { PrivateMessage } from '@/domain/chat/messages/private_message'
import type { ReplyMessageStub } from '@/domain/chat/messages/reply_message_stub'

/**
 * Returns the packet that sends a message to the chat service. The message is identified by its local id and the name
 * of this device's database, and the service repeats both in its acknowledgement.
 */
export function sendMessagePacket(message: PrivateMessage, clientKeyNamespace: string): SendPacket {
  const { id, userAccountId, receiverId, type, payload, workspaceId, replyStub } = message
  return {
    topic: `user:${userAccountId}`,
    event: 'send.message',
    payload: {
      key: id,
      clientKeyNamespace,
      receiverUserId: receiverId,
      type,
      value: payloadToJsonText(payload),
      workspaceId,
      isSecret: payload.encryptionType === 'e2ee',
      hasTimed: payload.ttlSeconds !== null,
      replyToMessage: replyStub && quoteOf(replyStub),
    },
  }
}

function quoteOf({ value, ...stub }: ReplyMessageStub): JsonRecord {
  return value ? { ...stub, value: payloadToJsonText(value) } : stub
}
