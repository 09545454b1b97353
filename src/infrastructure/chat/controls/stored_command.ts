import { integer, type JsonReader, object, text } from '@/core/json/json_reader'
import {
  type ConversationCommand,
  type DeleteCommand,
  type EditCommand,
  readChatCommand,
} from '@/domain/chat/chats/chat_command'

// The format in which `chat_pending_command` stores commands.

/** A command with the details that are needed to undo it on this device. The server does not get these details. */
export type StoredCommand = StoredEdit | DeleteCommand | StoredClearing

export interface StoredEdit extends EditCommand {
  /** The local id of the message; null in rows of earlier versions. */
  readonly localId: number | null
  readonly previousValue: string
  readonly previousEditedAt: number | null
  readonly localEditedAt: number
}

export interface StoredClearing extends ConversationCommand {
  /** The message up to which the command has cleared the conversation; null if it has cleared no more than drafts. */
  readonly clearedThrough: string | null
  /** The position up to which the conversation was cleared before, as hexadecimal digits; empty if it never was. */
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

// Selects commands by the fields of their `body`. `messageOfCommand` has to be the same expression as in the index,
// because SQLite would not use the index otherwise.

export const isEdit = "json_extract(body,'$.action')='edit'"
export const isTimedEdit = "json_extract(body,'$.timed')=1"
export const isDeletion = "json_extract(body,'$.action')='delete'"
export const isClearing = "json_extract(body,'$.action') IN ('clear','deleteConversation')"
export const messageOfCommand = "json_extract(body,'$.messageId')"

// `error` contains a code if the command was refused or cannot be read, or one of these reasons for not sending it:

/** An edit by the peer that has arrived before its message. */
export const stagedTimedEdit = 'incomingTimedEdit'
/** An edit whose message is being deleted. It is sent if the server refuses the deletion. */
export const heldBack = 'heldBack'
/**
 * A clearing that waits for the user to decide about messages that were written since. Other commands are sent
 * meanwhile.
 */
export const undecided = 'undecided'
