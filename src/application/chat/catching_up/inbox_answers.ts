import { FormatException } from '@/core/exceptions/format_exception'
import {
  boolean,
  isTrue,
  type JsonReader,
  list,
  object,
  orNull,
  readable,
  text,
} from '@/core/json/json_reader'
import { readConversationHydrate, type SyncConversationHydrate } from './models/sync_conversation'

/** The service's summaries of the requested conversations. Those that are missing here must be requested again. */
export interface InboxPreviews {
  readonly conversations: readonly SyncConversationHydrate[]
}

/** A page of the account's list of conversations, latest first. */
export interface InboxWindow {
  readonly peerIds: readonly string[]
  readonly hasMore: boolean
  readonly nextCursor: string | null
  /** The next window can be requested with previews, and not only with ids. */
  readonly isByActivity: boolean
  /** Messages wait for this device in conversations further down the list. */
  readonly hasMorePendingDelivery: boolean
  readonly previews: InboxPreviews | null
}

const mostHeads = 100

/** `requested`: the peers that were asked about. */
export function readInboxPreviews(requested: readonly string[]): JsonReader<InboxPreviews> {
  return object((field) => {
    // Damaged conversations are skipped, so that the others are still listed.
    const conversations = field('conversations', readable(readConversationHydrate), [])
    const remainingPeers = field('remainingPeers', list(text), [])
    const told = [...conversations.map(({ withId }) => withId), ...remainingPeers]
    const isSound = new Set(told).size === told.length && told.every((peerId) => requested.includes(peerId))
    if (!isSound) throw new FormatException('Invalid preview continuation')
    return { conversations }
  })
}

/** `cursor`: the cursor with which the window was requested. */
export function readInboxWindow(cursor: string | null): JsonReader<InboxWindow> {
  return object((field, json) => {
    const peerIds = field('heads', list(object((head) => head('withId', text))))
    if (peerIds.length > mostHeads) throw new FormatException('Unbounded Inbox window')
    if (new Set(peerIds).size < peerIds.length) throw new FormatException('Duplicate Inbox identity')
    const hasMore = field('hasMoreOlder', isTrue) || field('hasMore', isTrue)
    const nextCursor = field('nextCursor', text, null)
    if (hasMore && (nextCursor === null || nextCursor === cursor)) {
      throw new FormatException('Non-advancing Inbox identity cursor')
    }
    return {
      peerIds,
      hasMore,
      nextCursor,
      isByActivity: json.continuationKind === 'activity',
      hasMorePendingDelivery: field('hasMorePendingDelivery', orNull(boolean), false) ?? false,
      previews: json.conversations === undefined ? null : readInboxPreviews(peerIds)(json),
    }
  })
}
