import { MessagePosition } from '@/domain/chat/messages/message_position'
import type { NewPrivateMessage } from '../tables/private_messages'

export const accountId = 'a'.repeat(36)
/** The conversations: the peer, and the number of messages. */
export const chats = [
  { peerId: 'l'.repeat(36), count: 200_000 },
  { peerId: 's'.repeat(36), count: 200 },
] as const

const text = JSON.stringify({
  content: 'x'.repeat(200),
  encryptionType: 'e2ee',
  encryptedMessageKey: 'k'.repeat(90),
})

/** One SQL statement per conversation, which writes its messages. They are older than those of `receivedMessages`. */
export const fill = chats.map(
  ({ peerId, count }) => `
    WITH RECURSIVE counted(n) AS (SELECT 1 UNION ALL SELECT n+1 FROM counted WHERE n<${count})
    INSERT INTO private_messages(user_account_id,message_id,server_order_key,sender_id,receiver_id,type,value,
      sent_at,status,seen_at)
    SELECT '${accountId}',printf('${peerId[0]}%035d',n),unhex(printf('11ee0%011x8080808080808080',n)),
      iif(n%2,'${accountId}','${peerId}'),iif(n%2,'${peerId}','${accountId}'),0,'${text}',n,4,n
    FROM counted`,
)

/** Returns the n-th batch of 100 incoming messages. */
export function receivedMessages(n: number): NewPrivateMessage[] {
  return Array.from({ length: 100 }, (_, i) => {
    const time = (n * 100 + i).toString(16).padStart(8, '0')
    const messageId = `${time}-0000-11f0-8000-000000000000`
    return {
      user_account_id: accountId,
      message_id: messageId,
      server_order_key: MessagePosition.key(messageId),
      sender_id: chats[0].peerId,
      receiver_id: accountId,
      type: 0,
      value: text,
      sent_at: 1_700_000_000_000 + n * 100 + i,
      status: 2,
    }
  })
}
