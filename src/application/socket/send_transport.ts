import type { JsonRecord } from '@/core/json/json_reader'

export interface SendPacket {
  /** "user:" and the account's id. */
  readonly topic: string
  readonly event: string
  readonly payload: JsonRecord
}

/** The way out for everything that an account sends to the chat service. Nothing waits here. */
export abstract class SendTransport {
  /** Resolves when the service has accepted the packet; throws a `SocketPushException` or `TransportException`. */
  abstract send(packet: SendPacket): Promise<void>
}
