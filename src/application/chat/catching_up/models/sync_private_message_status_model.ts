import { FormatException } from '@/core/exceptions/format_exception'
import { integer, type JsonReader, object, text } from '@/core/json/json_reader'

/** What the service knows of a message whose acknowledgement never reached this device. */
export interface SyncPrivateMessageStatusModel {
  /** The message's local id. */
  readonly clientKey: number
  readonly messageId: string
  readonly sendDateTime: number
  readonly seenDateTime: number | null
}

const localId: JsonReader<number> = (value, name) => {
  const digits = text(value, name)
  if (!/^\d+$/.test(digits)) throw new FormatException(`${name} doesn't contain a local id`)
  return Number(digits)
}

export const readPrivateMessageStatus: JsonReader<SyncPrivateMessageStatusModel> = object((field) => ({
  clientKey: field('clientKey', localId),
  messageId: field('messageId', text),
  sendDateTime: field('sendDateTime', integer),
  seenDateTime: field('seenDateTime', integer, null),
}))
