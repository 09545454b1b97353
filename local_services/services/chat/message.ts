import {
  FieldError,
  fields,
  matching,
  oneOf,
  optional,
  type Reader,
  text,
  whole,
} from '../../frame/fields.ts'
import type { Payload } from '../../frame/socket_frame.ts'
import { readTimeId, timeOf } from './time_id.ts'

/** A private message as the service stores it. Its text is usually encrypted, and never matters here. */
export interface Message {
  readonly id: string
  readonly senderId: string
  readonly receiverId: string
  readonly type: MessageType
  /** The body as its sender wrote it: JSON text. */
  value: string
  readonly workspaceId: string | null
  /** The quoted message. */
  readonly reply: Quote | null
  /** The id that the sending device gave the message. */
  readonly clientKey: string | null
  /** The id of the device that sent the message. */
  readonly sentFrom: string | null
  /** How long after being seen a timed message disappears. Null for all other messages. */
  readonly ttlSeconds: number | null
  revision: number
  editedAt: number | null
  seenAt: number | null
  /** The receiver's devices that have a timed message. For other messages, see `deliveredThrough` in `devices.ts`. */
  readonly deliveredTo: string[]
}

/** An edit or the deletion of a message. */
export interface MessageChange {
  readonly id: string
  readonly action: 'edit' | 'delete'
  readonly messageId: string
  readonly actorUserId: string
  readonly messageRevision?: number
  readonly value?: string
  readonly editedAt?: number
}

export const messageType = oneOf('text', 'voice', 'image', 'video')
type MessageType = ReturnType<typeof messageType>

/** An encrypted text: nonce, tag and ciphertext. */
const sealed = matching(/^[A-Za-z0-9+/]{16}:[A-Za-z0-9+/]{22}==:[A-Za-z0-9+/]*={0,2}$/)

const bodyFields = fields({
  content: text,
  encryptionType: oneOf('none', 'aes256', 'e2ee'),
  ttlSeconds: optional(whole),
  encryptedMessageKey: optional(sealed),
  senderKeyVersion: optional(whole),
  targetKeyVersion: optional(whole),
})

/** Reads the JSON text of a message's body. An encrypted one must be complete, or no client could decrypt it. */
export const body: Reader<ReturnType<typeof bodyFields>> = (value, name) => {
  const read = bodyFields(parse(text(value, name), name), name)
  if (read.encryptionType === 'e2ee') {
    sealed(read.content, `${name}.content`)
    sealed(read.encryptedMessageKey, `${name}.encryptedMessageKey`)
    whole(read.senderKeyVersion, `${name}.senderKeyVersion`)
    whole(read.targetKeyVersion, `${name}.targetKeyVersion`)
  }
  return read
}

/** Checks the body of a message like `body`, but returns its text as it is. */
export const bodyText: Reader<string> = (value, name) => {
  body(value, name)
  return text(value, name)
}

export const quote = fields({
  messageId: readTimeId,
  senderId: text,
  messageType,
  value: optional(bodyText),
  sendDateTime: whole,
})
type Quote = ReturnType<typeof quote>

export const isTimed = ({ ttlSeconds }: Message) => ttlSeconds !== null

/** Whether a timed message has disappeared. */
export const isOver = ({ seenAt, ttlSeconds }: Message, now: number) =>
  ttlSeconds !== null && seenAt !== null && seenAt + ttlSeconds * 1000 <= now

/** A message as clients get it in the events about new messages. */
export const describeMessage = (message: Message): Payload => ({
  messageId: message.id,
  workspaceId: message.workspaceId,
  senderUserId: message.senderId,
  receiverUserId: message.receiverId,
  type: message.type,
  value: message.value,
  dateTime: timeOf(message.id),
  revision: message.revision,
  editedAt: message.editedAt,
  replyStub: message.reply,
})

/** A message as clients get it later, with the time when it was seen. */
export const recallMessage = (message: Message, readerId: string): Payload => ({
  ...describeMessage(message),
  clientKey: message.senderId === readerId ? message.clientKey : null,
  seenDateTime: message.seenAt,
})

function parse(value: string, name: string): unknown {
  try {
    return JSON.parse(value)
  } catch {
    throw new FieldError(`${name} must be JSON`)
  }
}
