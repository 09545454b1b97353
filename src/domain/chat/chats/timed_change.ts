import { FormatException } from '@/core/exceptions/format_exception'
import { integer, type JsonReader, object, text } from '@/core/json/json_reader'

/**
 * An edit or deletion of a timed message. The history does not contain such changes, so a device that was offline may
 * learn of them late or never.
 */
export type TimedChange = TimedEdit | TimedDeletion

interface ChangedTimedMessage {
  readonly messageId: string
  /** The user who has changed the message. */
  readonly actorUserId: string
}

export interface TimedEdit extends ChangedTimedMessage {
  readonly action: 'edit'
  readonly messageRevision: number
  readonly editedAt: number
  /** The new payload as JSON. */
  readonly value: string
}

export interface TimedDeletion extends ChangedTimedMessage {
  readonly action: 'delete'
}

export const readTimedChange: JsonReader<TimedChange> = object((field) => {
  const action = field('action', text)
  const message = { messageId: field('messageId', text), actorUserId: field('actorUserId', text) }
  if (action === 'delete') return { action, ...message }
  if (action !== 'edit') throw new FormatException('Invalid timed change')
  return {
    action,
    ...message,
    messageRevision: field('messageRevision', integer),
    editedAt: field('editedAt', integer),
    value: field('value', text),
  }
})
