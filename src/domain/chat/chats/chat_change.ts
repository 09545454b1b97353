import { FormatException } from '@/core/exceptions/format_exception'
import { integer, isTrue, type JsonReader, object, text } from '@/core/json/json_reader'

/** What became of a message after it was sent, as the server tells it. */
export type MessageChange = MessageDeletion | MessageEdit | VoidChange

interface ChangedMessage {
  /** The change's own position; null when the server does not say. */
  readonly eventId: string | null
  readonly messageId: string
}

export interface MessageDeletion extends ChangedMessage {
  readonly action: 'delete'
}

export interface MessageEdit extends ChangedMessage {
  readonly action: 'edit'
  readonly messageRevision: number
  /** The new payload as JSON. */
  readonly value: string
  readonly editedAt: number | null
}

/** There is nothing left to change, but the change has its position among the others. */
export interface VoidChange extends ChangedMessage {
  readonly action: 'void'
}

/** A conversation has lost everything up to a message, and perhaps its place on the list. */
export interface ConversationChange {
  readonly eventId: string
  readonly action: 'clear' | 'deleteConversation'
  readonly peerUserId: string
  readonly boundary: string
}

export const readMessageChange: JsonReader<MessageChange> = object((field) => {
  const action = field('action', text)
  const message = { eventId: field('eventId', text, null), messageId: field('messageId', text) }
  if (action === 'delete') return { action, ...message }
  if (action !== 'edit') throw new FormatException('Invalid message change')
  // The time of the message is over.
  if (field('expired', isTrue)) return { action: 'void', ...message }
  return {
    action,
    ...message,
    messageRevision: field('messageRevision', integer),
    value: field('value', text),
    editedAt: field('editedAt', integer, null),
  }
})

export const readConversationChange: JsonReader<ConversationChange> = object((field) => {
  const action = field('action', text)
  if (action !== 'clear' && action !== 'deleteConversation') {
    throw new FormatException('Invalid conversation change')
  }
  return {
    action,
    eventId: field('eventId', text),
    peerUserId: field('peerUserId', text),
    boundary: field('boundary', text),
  }
})
