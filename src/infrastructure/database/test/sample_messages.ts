import { encodeBase64 } from '@/core/json/base64'
import { MessagePosition } from '@/domain/chat/messages/message_position'
import { messageId, sentAt } from '@/domain/test/sample_ids'
import type { AppDatabase } from '../app_database'
import type { NewChat } from '../tables/chats'
import type { NewPrivateMessage, PrivateMessageRow } from '../tables/private_messages'

export { messageId, sentAt }

export const accountId = 'a'.repeat(36)
export const peerId = 'b'.repeat(36)
export const conversation = { accountId, peerId }

/** Returns the row of the n-th message, which was received from the peer unless `columns` say otherwise. */
export function receivedMessage(n: number, columns: Partial<NewPrivateMessage> = {}): NewPrivateMessage {
  return {
    user_account_id: accountId,
    message_id: messageId(n),
    server_order_key: MessagePosition.key(messageId(n)),
    sender_id: peerId,
    receiver_id: accountId,
    type: 0,
    value: '{"content":"","encryptionType":"none"}',
    sent_at: sentAt(n),
    status: 2,
    ...columns,
  }
}

/** Like `receivedMessage`, but sent by the account. */
export function sentMessage(n: number, columns: Partial<NewPrivateMessage> = {}): NewPrivateMessage {
  return receivedMessage(n, { sender_id: accountId, receiver_id: peerId, ...columns })
}

/** Returns a text that looks encrypted, but that no key can decrypt. */
export const sealedText = (letter: string) =>
  [12, 16, 3].map((length) => encodeBase64(new Uint8Array(length).fill(letter.charCodeAt(0)))).join(':')

/** The payload of a timed message. */
export const timedPayload = (letter: string, members = {}) => ({
  encryptionType: 'e2ee',
  ttlSeconds: 30,
  senderKeyVersion: 1,
  targetKeyVersion: 2,
  content: sealedText(letter),
  encryptedMessageKey: sealedText(letter),
  ...members,
})

export function storeMessage(database: AppDatabase, message: NewPrivateMessage): Promise<PrivateMessageRow> {
  return database.insert('private_messages', message)
}

export async function storeChat(database: AppDatabase, columns: Partial<NewChat> = {}): Promise<void> {
  const chat = { user_account_id: accountId, peer_id: peerId, type: 0, name: '', last_message: '' }
  await database.insert('chats', { ...chat, last_message_status: 2, last_message_time_millis: 0, ...columns })
}

/** Marks the conversation as cleared on this device up to the n-th message. */
export async function clearThrough(database: AppDatabase, n: number): Promise<void> {
  const order_key = MessagePosition.key(messageId(n))
  await database.insert('chat_local_clear', { account_id: accountId, peer_id: peerId, order_key })
}

export async function queueCommand(
  database: AppDatabase,
  body: Record<string, unknown>,
  error: string | null = null,
): Promise<void> {
  const command = { account_id: accountId, peer_id: peerId, request_id: crypto.randomUUID() }
  await database.insert('chat_pending_command', { ...command, body: JSON.stringify(body), error })
}
