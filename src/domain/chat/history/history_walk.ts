import { MessagePosition } from '../messages/message_position'
import {
  type ConversationSyncState,
  isOlderHistoryComplete,
  newestHeldMessage,
} from './conversation_sync_state'
import type { HistoryMode } from './history_request'
import type { HistoryPageBounds } from './with_history_page'

/**
 * What is wanted of a conversation's history: whatever has come since the device looked last, the rest of that, the
 * place of the oldest message that waits there, or what stands before a message.
 */
export type HistoryWish =
  { readonly kind: 'catchup' | 'newer' | 'jump' } | { readonly kind: 'older'; readonly before: string | null }

/** Where the server begins with a page. */
export interface HistoryPlace {
  readonly mode: HistoryMode
  readonly cursorMessageId: string | null
  readonly fromMessageId: string | null
  readonly snapshotUpperMessageId: string | null
  readonly continuationToken: string | null
}

const mostPages = 8

/** Whether the server may have something that the device lacks. */
export function isWorthAsking(state: ConversationSyncState, wish: HistoryWish): boolean {
  const { forwardSnapshot, hasMoreNewer, serverHead } = state
  if (wish.kind === 'older') return !isOlderHistoryComplete(state, wish.before)
  if (wish.kind !== 'newer' || hasMoreNewer || forwardSnapshot === null) return true
  return serverHead !== null && MessagePosition.compare(serverHead, forwardSnapshot) > 0
}

export function firstPlace(state: ConversationSyncState, wish: HistoryWish): HistoryPlace {
  const place = wish.kind === 'older' ? placeBefore(state, wish.before) : placeAfter(state, wish.kind)
  const isResumed = wish.kind === 'older' ? hasStoppedAt(place, state) : wish.kind === 'newer'
  const token = isResumed ? (state.continuations[place.mode] ?? null) : null
  return token === null ? place : placeOfToken(place.mode, token)
}

/** The server has stopped in the very hole that is to be filled, and not in one further back. */
function hasStoppedAt(
  { cursorMessageId, fromMessageId }: HistoryPlace,
  { historyCursor }: ConversationSyncState,
): boolean {
  const { compare } = MessagePosition
  if (historyCursor === null || cursorMessageId === null) return true
  const isAbove = fromMessageId === null || compare(historyCursor, fromMessageId) > 0
  return isAbove && compare(historyCursor, cursorMessageId) <= 0
}

/** Where the walk goes on by itself; null when it has arrived, or has gone far enough for now. */
export function nextPlace(page: HistoryPageBounds & { readonly pageIndex: number }): HistoryPlace | null {
  const { mode, continuationToken, nextCursorMessageId, fromMessageId, snapshotUpperMessageId } = page
  if (!page.hasMore || page.pageIndex + 1 >= mostPages) return null
  const isForward = mode === 'forward'
  // Further pages of older messages are fetched when somebody wants to read them.
  if (!isForward && !(page.scanIncomplete && page.messageIds.length === 0)) return null
  if (continuationToken !== null) return placeOfToken(mode, continuationToken)
  if (!isForward || nextCursorMessageId === null) return null
  return {
    mode,
    cursorMessageId: nextCursorMessageId,
    fromMessageId,
    snapshotUpperMessageId,
    continuationToken: null,
  }
}

function placeAfter(state: ConversationSyncState, kind: 'catchup' | 'newer' | 'jump'): HistoryPlace {
  const { forwardCursor, forwardSnapshot, hasMoreNewer, confirmedRecoveryHead } = state
  const head = newestHeldMessage(state)
  if (kind === 'jump') return placeOf('jump')
  // Messages that came singly prove nothing: what the user wrote elsewhere may be missing among them. And of much that
  // was missed the newest is wanted first; what lies before it is fetched when somebody reads it.
  const isFarBehind = hasMoreNewer || confirmedRecoveryHead !== null
  if (head === null || (kind === 'catchup' && isFarBehind)) return placeOf('latest')
  if (!hasMoreNewer) return { ...placeOf('forward'), fromMessageId: head }
  return {
    ...placeOf('forward'),
    fromMessageId: forwardCursor ?? head,
    snapshotUpperMessageId: forwardSnapshot,
  }
}

/** Before the stretch that holds the message, or the next one above it, down to the one below. */
function placeBefore({ ranges }: ConversationSyncState, before: string | null): HistoryPlace {
  if (before === null) return placeOf('backward')
  const { compare } = MessagePosition
  const cursorMessageId = ranges.find(([, upper]) => compare(before, upper) <= 0)?.[0] ?? before
  const below = ranges.findLast(([, upper]) => compare(upper, cursorMessageId) < 0)
  return { ...placeOf('backward'), cursorMessageId, fromMessageId: below?.[1] ?? null }
}

const placeOf = (mode: HistoryMode): HistoryPlace => ({
  mode,
  cursorMessageId: null,
  fromMessageId: null,
  snapshotUpperMessageId: null,
  continuationToken: null,
})

const placeOfToken = (mode: HistoryMode, continuationToken: string): HistoryPlace => ({
  ...placeOf(mode),
  continuationToken,
})
