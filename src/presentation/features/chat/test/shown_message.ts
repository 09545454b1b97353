import { plainPayload } from '@/domain/chat/messages/payload_message'
import { createPrivateMessage, type PrivateMessage } from '@/domain/chat/messages/private_message'
import { messageId, sentAt } from '@/domain/test/sample_ids'
import { type PrivateMessageViewModel, toPrivateMessageViewModel } from '../models/private_message_view_model'

/** The n-th message, from the peer unless the values say otherwise. */
export function storedMessage(n: number, values: Partial<PrivateMessage> = {}): PrivateMessage {
  return createPrivateMessage({
    id: n,
    userAccountId: 'me',
    messageId: messageId(n),
    senderId: 'peer',
    receiverId: 'me',
    type: 'text',
    payload: plainPayload(`message ${n}`),
    sentAt: sentAt(n),
    status: 'sentSuccess',
    ...values,
  })
}

export function shownMessage(n: number, values?: Partial<PrivateMessage>): PrivateMessageViewModel {
  return toPrivateMessageViewModel({
    message: storedMessage(n, values),
    status: 'success',
    quoteStatus: 'success',
  })
}
