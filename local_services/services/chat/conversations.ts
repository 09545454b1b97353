import type { State } from '../../frame/state.ts'
import { isTimed, type Message, type MessageChange } from './message.ts'
import { isLater, placeAfter } from './time_id.ts'

/** What two people have written to each other. */
export interface Conversation {
  readonly users: readonly string[]
  /** Oldest first. */
  messages: Message[]
  /** The id of the newest message so far, even if that message was deleted. */
  newestId: string | null
  /** Edits and deletions, oldest first. */
  changes: MessageChange[]
  /** By the user's id: the last message that was cleared for this user, by either of the two. */
  readonly cleared: Record<string, string>
  /** By the user's id: the newest message when either of the two took the conversation off this user's list. */
  readonly removed: Record<string, string>
}

const conversationsIn = (state: State) => state.table<Conversation>('conversations')

export function conversationBetween(state: State, ...people: [string, string]): Conversation {
  const users = people.toSorted()
  const conversations = conversationsIn(state)
  const key = users.join('_')
  const known = conversations.get(key)
  if (known) return known
  const fresh = { users, messages: [], newestId: null, changes: [], cleared: {}, removed: {} }
  conversations.set(key, fresh)
  return fresh
}

/** Returns all conversations of a user, including those taken off the list. */
export function conversationsOf(state: State, userId: string): Conversation[] {
  return [...conversationsIn(state).values()].filter(({ users }) => users.includes(userId))
}

export const peerIn = ({ users }: Conversation, userId: string): string =>
  users.find((user) => user !== userId) ?? userId

export function findMessage({ messages }: Conversation, id: string): Message | undefined {
  const message = messages[placeAfter(messages, id) - 1]
  return message?.id === id ? message : undefined
}

/** The messages that were not cleared for a user, oldest first. */
export const messagesFor = ({ messages, cleared }: Conversation, userId: string): Message[] =>
  messages.slice(placeAfter(messages, cleared[userId]))

/** The messages that were not cleared for a user, without timed ones. */
export const ordinaryMessagesFor = (conversation: Conversation, userId: string): Message[] =>
  messagesFor(conversation, userId).filter((message) => !isTimed(message))

/** Returns the conversations on a user's list, latest first. */
export function listedConversations(state: State, userId: string) {
  return conversationsOf(state, userId)
    .flatMap((conversation) => {
      const { newestId, removed } = conversation
      const isListed = newestId !== null && isLater(newestId, removed[userId])
      return isListed ? [{ peerId: peerIn(conversation, userId), newestId, conversation }] : []
    })
    .sort((a, b) => (isLater(b.newestId, a.newestId) ? 1 : -1))
}
