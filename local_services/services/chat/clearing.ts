/*
 * Clears a conversation for one or both people by noting, for each of them, the id up to which it
 * counts as cleared. Each person concerned gets an own entry in their log and an event on their
 * devices. The log serves devices that were offline.
 */
import type { Frame } from '../../frame/service.ts'
import type { Listener } from '../../frame/socket_connection.ts'
import { describeChange, keepChange } from './change_log.ts'
import { conversationBetween } from './conversations.ts'
import { timeId } from './time_id.ts'

/** Everything up to the message `boundary` was cleared. `deleteConversation`: the chat also left the user's list. */
export interface ConversationChange {
  readonly id: string
  readonly action: 'clear' | 'deleteConversation'
  readonly peerUserId: string
  readonly boundary: string
}

export const conversationChangesIn = (state: Frame['state']) =>
  state.table<ConversationChange[]>('conversation_changes')

/** Clears a conversation up to its newest message. Returns the change for the user who has asked for it. */
export function clearConversation(
  { state, socket, now }: Frame,
  [userId, peerId]: [string, string],
  { action, scope }: { action: ConversationChange['action']; scope: 'everyone' | 'me' },
  cause: Listener,
): ConversationChange {
  const conversation = conversationBetween(state, userId, peerId)
  // A conversation without messages still needs a boundary, so it gets an id made from the current
  // time.
  conversation.newestId ??= timeId(now())
  const boundary = conversation.newestId
  // With the scope 'me', the messages stay for the other person, and only this user's boundary
  // moves.
  if (scope === 'everyone') {
    conversation.messages = []
    conversation.changes = []
  }

  const clearFor = (forUserId: string, peerUserId: string) => {
    conversation.cleared[forUserId] = boundary
    if (action === 'deleteConversation') conversation.removed[forUserId] = boundary
    const changes = conversationChangesIn(state).get(forUserId) ?? []
    // The last id is passed along because the log has to stay sorted.
    const change = { id: timeId(now(), changes.at(-1)?.id), action, peerUserId, boundary }
    conversationChangesIn(state).set(forUserId, keepChange(changes, change))
    socket.send(
      forUserId,
      'chat.conversation.changes',
      { forUserId, events: [describeChange(change)] },
      cause,
    )
    return change
  }
  // The peer's entry names this user, so only the second one fits the caller.
  if (scope === 'everyone') clearFor(peerId, userId)
  return clearFor(userId, peerId)
}
