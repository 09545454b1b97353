import { plainPayload } from '@/domain/entities/private_messages/payload_message'
import { messageId, sentAt } from '@/domain/value_objects/test/sample_ids'
import type { PrivateMessageViewModel } from '../models/private_message_view_model'

/** The n-th message; one of the peer's unless the values say otherwise. */
export function sampleMessage(
  n: number,
  text = `message ${n}`,
  values: Partial<PrivateMessageViewModel> = {},
): PrivateMessageViewModel {
  const isMine = values.isMine ?? false
  return {
    localId: n,
    userAccountId: 'me',
    messageId: messageId(n),
    workspaceId: null,
    senderId: isMine ? 'me' : 'peer',
    receiverId: isMine ? 'peer' : 'me',
    isMine,
    type: 'text',
    payload: plainPayload(text),
    sentAt: sentAt(n),
    ttlSeconds: null,
    expiresAt: null,
    status: 'sentSuccess',
    seenAt: null,
    revision: 0,
    editedAt: null,
    decryptionStatus: 'success',
    media: null,
    repliedMessage: null,
    isCovered: false,
    ...values,
  }
}
