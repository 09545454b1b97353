import type { TextKey } from '@/core/texts/text_table'
import { DomainEvent } from '@/domain/events/domain_event'
import type { ChatCommand } from './chat_command'

const refusals: ReadonlyMap<string, TextKey> = new Map([
  ['revision_conflict', 'chat.error.revision_conflict'],
  ['message_deleted', 'chat.error.message_deleted'],
  ['not_editable', 'chat.error.not_editable'],
])

/** Returns the text that tells the user why the server has refused a change. */
export const explainRefusedChange = (code: string): TextKey =>
  refusals.get(code) ?? 'chat.error.change_failed'

/** The server has refused one of the user's changes for good. */
export class ChatMutationFailedEvent extends DomainEvent {
  constructor(
    readonly forUserId: string,
    readonly peerUserId: string,
    readonly code: string,
    readonly action: ChatCommand['action'],
  ) {
    super()
  }
}
