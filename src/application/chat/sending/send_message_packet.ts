import type { SendPacket } from '@/application/socket/send_transport'
import type { JsonRecord } from '@/core/json/json_reader'
import { payloadToJsonText } from '@/domain/chat/messages/payload_message'
import type { PrivateMessage } from '@/domain/chat/messages/private_message'
import type { ReplyMessageStub } from '@/domain/chat/messages/reply_message_stub'

/**
 * A message on its way to the chat service. Its local id and the database in which that means something name it: the
 * service repeats both when it confirms the message.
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
