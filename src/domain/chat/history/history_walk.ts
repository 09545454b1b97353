import { MessagePosition } from '../messages/message_position'
import {
  type ConversationSyncState,
  isOlderHistoryComplete,
  newestHeldMessage,
} from './conversation_sync_state'
import type { HistoryMode } from './history_request'
import type { HistoryPageBounds } from './with_history_page'

/**
 * Which part of a conversation's history is wanted.
 * - `catchup`: what has come since the device was last up to date.
 * - `newer`: the newer messages that are still missing after that.
 * - `jump`: only the newest messages, which can leave a gap before them.
 * - `older`: the messages before the given one.
 */
export type HistoryWish =
  { readonly kind: 'catchup' | 'newer' | 'jump' } | { readonly kind: 'older'; readonly before: string | null }

/** Tells the server where a page begins, and how far it may reach. */
export interface HistoryPlace {
  readonly mode: HistoryMode
  readonly cursorMessageId: string | null
  readonly fromMessageId: string | null
  readonly snapshotUpperMessageId: string | null
  readonly continuationToken: string | null
}

const mostPages = 8

/** Whether the server may have messages that the device lacks. */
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

/**
 * Whether the last request for older messages can have stopped within the gap that is to be filled now, and not within
 * another one.
 */
function hasStoppedAt(
  { cursorMessageId, fromMessageId }: HistoryPlace,
  { historyCursor }: ConversationSyncState,
): boolean {
  const { compare } = MessagePosition
  if (historyCursor === null || cursorMessageId === null) return true
  const isAbove = fromMessageId === null || compare(historyCursor, fromMessageId) > 0
  return isAbove && compare(historyCursor, cursorMessageId) <= 0
}

/** Returns where the next page begins; null if no further page is to be fetched for now. */
export function nextPlace(page: HistoryPageBounds & { readonly pageIndex: number }): HistoryPlace | null {
  const { mode, continuationToken, nextCursorMessageId, fromMessageId, snapshotUpperMessageId } = page
  if (!page.hasMore || page.pageIndex + 1 >= mostPages) return null
  const isForward = mode === 'forward'
  // Further pages of older messages are fetched only when the user wants to read them.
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
  // Without a known range, messages may be missing between the stored ones, such as those that the user wrote on other
  // devices. In this case, and when catching up although messages were missing already, the newest messages are fetched
  // first. Older ones follow when the user wants to read them.
  const isFarBehind = hasMoreNewer || confirmedRecoveryHead !== null
  if (head === null || (kind === 'catchup' && isFarBehind)) return placeOf('latest')
  if (!hasMoreNewer) return { ...placeOf('forward'), fromMessageId: head }
  return {
    ...placeOf('forward'),
    fromMessageId: forwardCursor ?? head,
    snapshotUpperMessageId: forwardSnapshot,
  }
}

/**
 * Asks for the messages between two ranges: the one that contains `before`, or else the next newer one, and the next
 * older range.
 */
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
