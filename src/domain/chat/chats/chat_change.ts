import { FormatException } from '@/core/exceptions/format_exception'
import { integer, isTrue, type JsonReader, object, text } from '@/core/json/json_reader'

/** A change to a message that was sent before, as the server reports it. */
export type MessageChange = MessageDeletion | MessageEdit | VoidChange

interface ChangedMessage {
  /** The id of the change, which gives its position among all changes; null if the server does not send one. */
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

/**
 * A change without effect. Its `eventId` still counts, because the next request asks for changes after the last
 * `eventId`.
 */
export interface VoidChange extends ChangedMessage {
  readonly action: 'void'
}

/** A conversation was cleared up to the message `boundary`, and perhaps also removed from the list. */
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
  // The message has expired, so there is nothing left to edit.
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
