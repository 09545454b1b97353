import { FormatException } from '@/core/exceptions/format_exception'
import { integer, isTrue, type JsonReader, object, text } from '@/core/json/json_reader'

/**
 * A change by the user that the server has not confirmed yet. The command is sent, unchanged, until the server answers.
 */
export type ChatCommand = EditCommand | DeleteCommand | ConversationCommand

interface Command {
  /** Identifies the command, so that the server carries it out only once even if it is sent again. */
  readonly requestId: string
  readonly peerUserId: string
}

export interface EditCommand extends Command {
  readonly action: 'edit'
  readonly messageId: string
  readonly timed?: true
  /** How often the message was edited before. */
  readonly expectedRevision: number
  /** The new payload as JSON. */
  readonly value: string
}

export interface DeleteCommand extends Command {
  readonly action: 'delete'
  readonly messageId: string
}

export interface ConversationCommand extends Command {
  readonly action: 'clear' | 'deleteConversation'
  readonly scope: 'everyone' | 'me'
}

/** Reads a stored command, without the details that are needed to undo it on this device. */
export const readChatCommand: JsonReader<ChatCommand> = object((field) => {
  const action = field('action', text)
  const command = { requestId: field('requestId', text), peerUserId: field('peerUserId', text) }
  if (action === 'delete') return { ...command, action, messageId: field('messageId', text) }
  if (action === 'edit') {
    return {
      ...command,
      action,
      messageId: field('messageId', text),
      ...(field('timed', isTrue) && { timed: true }),
      expectedRevision: field('expectedRevision', integer),
      value: field('value', text),
    }
  }
  if (action !== 'clear' && action !== 'deleteConversation') throw new FormatException('Invalid chat command')
  return { ...command, action, scope: field('scope', text) === 'everyone' ? 'everyone' : 'me' }
})
