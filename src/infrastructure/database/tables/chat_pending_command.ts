import type { Table } from '@/platform/database/table'

/**
 * Edits, deletions and clearings of this device that the server has not confirmed or has refused, and edits by a peer
 * that have arrived before their message.
 */
export interface ChatPendingCommand {
  account_id: string
  request_id: string
  peer_id: string
  /** The command as a JSON object. */
  body: string
  /** The position of the message that the command concerns. */
  message_key: Uint8Array | null
  /** Null while the command waits for its answer. `stored_command.ts` explains the other values. */
  error: string | null
}

export const chatPendingCommand: Table<ChatPendingCommand> = {
  create: [
    `CREATE TABLE IF NOT EXISTS chat_pending_command(
      account_id TEXT NOT NULL,
      request_id TEXT NOT NULL,
      peer_id TEXT NOT NULL,
      body TEXT NOT NULL,
      message_key BLOB,
      error TEXT,
      PRIMARY KEY(account_id,request_id)
    )`,
    'CREATE INDEX IF NOT EXISTS idx_chat_control_pending ON chat_pending_command(account_id,error)',
    `CREATE INDEX IF NOT EXISTS idx_chat_control_message
      ON chat_pending_command(account_id,peer_id,json_extract(body,'$.messageId')) WHERE error IS NULL`,
    'CREATE INDEX IF NOT EXISTS idx_chat_control_order ON chat_pending_command(account_id,peer_id,message_key)',
  ],
}
