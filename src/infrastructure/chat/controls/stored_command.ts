import { integer, type JsonReader, object, text } from '@/core/json/json_reader'
import {
  type ConversationCommand,
  type DeleteCommand,
  type EditCommand,
  readChatCommand,
} from '@/domain/chat/chats/chat_command'

// What stands in `chat_pending_command`. Nobody else knows how a command is stored.

/** With what it takes to undo it on this device, which is not sent. */
export type StoredCommand = StoredEdit | DeleteCommand | StoredClearing

export interface StoredEdit extends EditCommand {
  /** The message's own; rows of earlier versions have none. */
  readonly localId: number | null
  readonly previousValue: string
  readonly previousEditedAt: number | null
  readonly localEditedAt: number
}

export interface StoredClearing extends ConversationCommand {
  /** Up to where the conversation was cleared with the command, if there was anything. */
  readonly clearedThrough: string | null
  /** Up to where it had been cleared before, as hexadecimal digits. */
  readonly clearedBefore: string
}

export const readStoredCommand: JsonReader<StoredCommand> = object((field, json) => {
  const command = readChatCommand(json)
  if (command.action === 'delete') return command
  if (command.action === 'edit') {
    return {
      ...command,
      localId: field('localId', integer, null),
      previousValue: field('previousValue', text),
      previousEditedAt: field('previousEditedAt', integer, null),
      localEditedAt: field('localEditedAt', integer),
    }
  }
  return {
    ...command,
    clearedThrough: field('clearedThrough', text, null),
    clearedBefore: field('clearedBefore', text, ''),
  }
})

// The same in SQL, with the words of the index.

export const isEdit = "json_extract(body,'$.action')='edit'"
export const isTimedEdit = "json_extract(body,'$.timed')=1"
export const isDeletion = "json_extract(body,'$.action')='delete'"
export const isClearing = "json_extract(body,'$.action') IN ('clear','deleteConversation')"
export const messageOfCommand = "json_extract(body,'$.messageId')"

// `error` holds the code with which the server has refused a command, or why it is not sent:

/** An edit that came from the peer before its message. */
export const stagedTimedEdit = 'incomingTimedEdit'
/** An edit while its message is being deleted, which the server may refuse. */
export const heldBack = 'heldBack'
/** A clearing while its user has to decide about what was written since. Nothing waits for it. */
export const undecided = 'undecided'
