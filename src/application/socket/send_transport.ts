import type { JsonRecord } from '@/core/json/json_reader'

export interface SendPacket {
  /** "user:" and the account's id. */
  readonly topic: string
  readonly event: string
  readonly payload: JsonRecord
}

/** Sends packets of an account to the chat service. There is no queue: without a connection, sending fails at once. */
export abstract class SendTransport {
  /** Resolves when the service has accepted the packet; throws a `SocketPushException` or `TransportException`. */
  abstract send(packet: SendPacket): Promise<void>
}
