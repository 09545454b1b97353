import {
  isTrue,
  type JsonReader,
  type JsonRecord,
  list,
  object,
  orNull,
  record,
  text,
} from '@/core/json/json_reader'
import {
  type ConversationChange,
  type MessageChange,
  readConversationChange,
  readMessageChange,
} from '@/domain/chat/chats/chat_change'
import { readTimedChange, type TimedChange } from '@/domain/chat/chats/timed_change'

/** Changes that the chat service reports. Each event is about one of these three. */
export type ToldChanges =
  | { readonly about: 'conversations'; readonly changes: readonly ConversationChange[] }
  | { readonly about: 'messages'; readonly peerId: string; readonly changes: readonly MessageChange[] }
  | {
      readonly about: 'timedMessages'
      readonly peerId: string
      readonly changes: readonly { readonly change: TimedChange; readonly isVerified: boolean }[]
    }

/**
 * Reads changes that come live, in the answer to a command, or in a replay. `askedAbout`: the peer whose conversation
 * was asked about, because the answer may not repeat it.
 */
export function readToldChanges(event: string, askedAbout?: string): JsonReader<ToldChanges> {
  return object((field) => {
    const events = field('events', list(record), [])
    const readPeerId = () => askedAbout ?? field('peerUserId', text)
    const isLive = event === 'chat.mutation.timed'
    const isStored = !isLive && field('timedStored', isTrue)
    if (isLive || isStored || field('timedLive', isTrue)) {
      const peerId = readPeerId()
      const isVouchedFor = isLive && field('timedDeliveryVerified', isTrue)
      const changes = readable(events, readTimedChange).map((change) => ({
        change,
        isVerified: isStored || (isVouchedFor && change.action === 'delete' && change.actorUserId === peerId),
      }))
      return { about: 'timedMessages', peerId, changes }
    }
    const isOfConversation = ({ action }: JsonRecord) => action === 'clear' || action === 'deleteConversation'
    if (event.startsWith('chat.conversation.changes') || events.some(isOfConversation)) {
      return { about: 'conversations', changes: readable(events, readConversationChange) }
    }
    return {
      about: 'messages',
      peerId: readPeerId(),
      changes: readable(events, readMessageChange),
    }
  })
}

/** Skips changes that cannot be read. Otherwise a single one would block all others, in every replay. */
function readable<T>(events: readonly JsonRecord[], read: JsonReader<T>): T[] {
  return events.map((event) => orNull(read)(event)).filter((change) => change !== null)
}
