import { MessagePosition } from '../messages/message_position'
import { type ConversationSyncState, coversHistory, type HistoryRange } from './conversation_sync_state'
import type { HistoryMode } from './history_request'

const { compare, later } = MessagePosition

/** Describes the part of the history that a page covers. All positions are message ids. */
export interface HistoryPageBounds {
  readonly mode: HistoryMode
  /** In any order. */
  readonly messageIds: readonly string[]
  /** The end of the older messages on this device, and the start of the newer ones: the page lies between them. */
  readonly fromMessageId: string | null
  readonly beforeMessageId: string | null
  /** The newest message when the first page was requested. */
  readonly snapshotUpperMessageId: string | null
  /** Where the page ends in the direction of the request, if there are further pages. */
  readonly nextCursorMessageId: string | null
  readonly continuationToken: string | null
  readonly hasMore: boolean
  /** The server stopped looking before the page was full. */
  readonly scanIncomplete: boolean
}

/** Returns the sync state after the page was added. */
export function withHistoryPage(
  state: ConversationSyncState,
  page: HistoryPageBounds,
): ConversationSyncState {
  // After a page with the newest messages, older ones are fetched from this page on, and not from where an earlier
  // request has stopped.
  const { [page.mode]: _, ...continuations } = isNewestEnd(page) ? {} : state.continuations
  const next = page.mode === 'history' || page.mode === 'catchup' ? filled(state, page) : walked(state, page)
  return {
    ...state,
    ...next,
    continuations:
      page.continuationToken === null
        ? continuations
        : { ...continuations, [page.mode]: page.continuationToken },
  }
}

/** Adds a range, because all messages from `lower` to `upper` are on this device now. */
export function withRange(state: ConversationSyncState, lower: string, upper: string): ConversationSyncState {
  if (compare(lower, upper) > 0) throw new RangeError('Invalid queried interval')
  return { ...state, ...withNewestGap(merged([...state.ranges, [lower, upper]])) }
}

const isNewestEnd = ({ mode }: HistoryPageBounds) => mode === 'latest' || mode === 'jump'

type Changes = Partial<ConversationSyncState>

/** Adds a page of a mode in which the device tells the server where to continue. */
function walked(state: ConversationSyncState, page: HistoryPageBounds): Changes {
  const { mode, hasMore, scanIncomplete, fromMessageId, nextCursorMessageId, snapshotUpperMessageId } = page
  const isForward = mode === 'forward'
  const isNewest = isNewestEnd(page)
  const [oldest, newest] = endsOf(page.messageIds)
  const [lower, upper] = isForward
    ? [
        page.beforeMessageId ?? fromMessageId ?? oldest,
        (hasMore ? nextCursorMessageId : snapshotUpperMessageId) ?? newest,
      ]
    : [
        (hasMore ? null : fromMessageId) ?? nextCursorMessageId ?? oldest,
        page.beforeMessageId ?? snapshotUpperMessageId ?? newest,
      ]
  const ranges: HistoryRange[] = [...state.ranges]
  if (!scanIncomplete || page.messageIds.length > 0) add(ranges, lower, upper)

  const isFirstPage = !isForward && !hasMore && fromMessageId === null
  const [first] = state.ranges
  if (isFirstPage && first) {
    // The page reaches the beginning of the history, so nothing is missing between it and the older ranges.
    const start = lower !== null && compare(lower, first[0]) <= 0 ? lower : first[0]
    add(ranges, start, upper ?? (isNewest ? (state.ranges.at(-1)?.[1] ?? null) : null))
  }

  const held = merged(ranges)
  return {
    ...withNewestGap(held),
    snapshotUpper: snapshotUpperMessageId ?? state.snapshotUpper,
    historyExhausted: isBeginningKnown(state) || isFirstPage,
    ...(mode === 'backward' && { hasMoreNewer: state.hasMoreNewer && !isForwardWalkFilled(state, held) }),
    ...(!isForward && { historyCursor: nextCursorMessageId ?? state.historyCursor }),
    ...(isForward && {
      forwardCursor: nextCursorMessageId ?? state.forwardCursor,
      forwardSnapshot: snapshotUpperMessageId,
      hasMoreNewer: hasMore,
    }),
    ...(isNewest && {
      forwardCursor: snapshotUpperMessageId ?? newest,
      forwardSnapshot: snapshotUpperMessageId,
      hasMoreNewer: scanIncomplete,
    }),
  }
}

/** Adds a page of a mode in which the server itself fills the newest gap, or continues with older messages. */
function filled(state: ConversationSyncState, page: HistoryPageBounds): Changes {
  const { mode, hasMore, fromMessageId, beforeMessageId, nextCursorMessageId, snapshotUpperMessageId } = page
  const isCatchUp = mode === 'catchup'
  const [oldest, newest] = endsOf(page.messageIds)
  const ranges: HistoryRange[] = [...state.ranges]
  if (oldest !== null) {
    const lower = isCatchUp && !hasMore ? (fromMessageId ?? oldest) : oldest
    add(ranges, lower, beforeMessageId ?? snapshotUpperMessageId ?? newest)
  } else if (!isCatchUp) add(ranges, nextCursorMessageId, beforeMessageId)

  const gap = isCatchUp ? gapAfterCatchUp(state, page) : gapAfterHistory(state, page)
  const isSameGap = state.gapLower !== null && gap.gapLower !== null
  return {
    ranges: merged(ranges),
    ...gap,
    snapshotUpper: isSameGap
      ? (state.snapshotUpper ?? snapshotUpperMessageId)
      : (snapshotUpperMessageId ?? state.snapshotUpper),
    historyCursor: isCatchUp ? state.historyCursor : (nextCursorMessageId ?? state.historyCursor),
    historyExhausted: isBeginningKnown(state) || (!isCatchUp && !hasMore),
  }
}

/** An empty conversation has no known beginning: the first messages that come may have others before them. */
const isBeginningKnown = ({ historyExhausted, ranges }: ConversationSyncState) =>
  historyExhausted && ranges.length > 0

/** Whether pages of older messages have meanwhile filled what the requests for newer ones had left open. */
function isForwardWalkFilled(
  { forwardCursor, forwardSnapshot }: ConversationSyncState,
  ranges: readonly HistoryRange[],
): boolean {
  return (
    forwardCursor !== null &&
    forwardSnapshot !== null &&
    coversHistory({ ranges }, forwardSnapshot, forwardCursor)
  )
}

type Gap = Pick<ConversationSyncState, 'gapLower' | 'gapBefore'>

const noGap: Gap = { gapLower: null, gapBefore: null }

function gapAfterCatchUp({ gapLower, gapBefore }: Gap, page: HistoryPageBounds): Gap {
  const { hasMore, fromMessageId: from, nextCursorMessageId } = page
  if (from === null) return { gapLower, gapBefore }
  const isWithin = gapLower !== null && compare(from, gapLower) <= 0
  if (hasMore)
    return { gapLower: gapLower === null || isWithin ? from : gapLower, gapBefore: nextCursorMessageId }
  return isWithin ? noGap : { gapLower, gapBefore }
}

function gapAfterHistory({ gapLower, gapBefore }: Gap, page: HistoryPageBounds): Gap {
  const { hasMore, beforeMessageId: before, nextCursorMessageId: next } = page
  const isInGap =
    gapLower !== null && gapBefore !== null && before !== null && compare(before, gapBefore) <= 0
  if (!isInGap) return { gapLower, gapBefore }
  const isFilled = !hasMore || (next !== null && compare(next, gapLower) <= 0)
  return isFilled ? noGap : { gapLower, gapBefore: next }
}

function add(ranges: HistoryRange[], lower: string | null, upper: string | null): void {
  if (lower !== null && upper !== null && compare(lower, upper) <= 0) ranges.push([lower, upper])
}

/** Sorts ranges and merges those that overlap. Adjacent ones stay apart: messages may be missing between them. */
function merged(ranges: readonly HistoryRange[]): HistoryRange[] {
  const result: HistoryRange[] = []
  for (const [lower, upper] of [...ranges].sort(([a], [b]) => compare(a, b))) {
    const last = result.at(-1)
    if (last && compare(lower, last[1]) <= 0)
      result[result.length - 1] = [last[0], later(last[1], upper) ?? upper]
    else result.push([lower, upper])
  }
  return result
}

function withNewestGap(ranges: readonly HistoryRange[]): Changes {
  const [below, above] = ranges.slice(-2)
  return { ranges, ...(below && above ? { gapLower: below[1], gapBefore: above[0] } : noGap) }
}

function endsOf(messageIds: readonly string[]): [string | null, string | null] {
  const sorted = [...messageIds].sort(compare)
  return [sorted[0] ?? null, sorted.at(-1) ?? null]
}
