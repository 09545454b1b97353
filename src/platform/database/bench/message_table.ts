import type { Schema } from '../connection'
import { schemaOf, type Tables } from '../table'

interface Messages {
  id: number
  conversation: string
  position: Uint8Array
  sender: string
  receiver: string
  type: number
  value: string
  sent_at: number
  seen_at: number | null
  status: number
}

/** A chat of 20,000 messages, of which a screen shows 30. */
const messageCount = 20_000
export const pageSize = 30
export const conversation = 'a'.repeat(36)

export const tables: Tables<{ messages: Messages }> = {
  messages: {
    create: [
      `CREATE TABLE messages(
        id INTEGER PRIMARY KEY, conversation TEXT NOT NULL, position BLOB NOT NULL, sender TEXT NOT NULL,
        receiver TEXT NOT NULL, type INTEGER NOT NULL, value TEXT NOT NULL, sent_at INTEGER NOT NULL,
        seen_at INTEGER, status INTEGER NOT NULL
      )`,
      'CREATE INDEX messages_in_order ON messages(conversation, position)',
    ],
  },
}

export const schema: Schema = schemaOf(1, tables)

export const fill = `
  WITH RECURSIVE counted(n) AS (SELECT 0 UNION ALL SELECT n + 1 FROM counted WHERE n < ${messageCount - 1})
  INSERT INTO messages
  SELECT n, '${conversation}', CAST(printf('%016d', n) AS BLOB), printf('%036d', n % 2), printf('%036d', 1 - n % 2), 0,
    json_object('content', printf('%0200d', n), 'encryptionType', 'end_to_end'), 1700000000000 + n, NULL, 2
  FROM counted`

/** Returns the position below which the messages of page `n` lie. Page 0 has the newest messages. */
export function positionOf(n: number): Uint8Array {
  return new TextEncoder().encode(String(messageCount - ((n * pageSize) % messageCount)).padStart(16, '0'))
}
