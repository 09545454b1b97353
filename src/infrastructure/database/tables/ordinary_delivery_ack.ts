import type { Table } from '@/platform/database/table'

/** For each peer, the newest received message whose delivery still has to be acknowledged to the server. */
export interface OrdinaryDeliveryAck {
  account_id: string
  peer_id: string
  message_id: string
  order_key: Uint8Array
}

export const ordinaryDeliveryAck: Table<OrdinaryDeliveryAck> = {
  create: [
    `CREATE TABLE IF NOT EXISTS ordinary_delivery_ack(
      account_id TEXT NOT NULL,
      peer_id TEXT NOT NULL,
      message_id TEXT NOT NULL,
      order_key BLOB NOT NULL,
      PRIMARY KEY(account_id,peer_id)
    )`,
  ],
}
