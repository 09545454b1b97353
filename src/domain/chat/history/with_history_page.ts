import { MessagePosition } from '../messages/message_position'
import { type ConversationSyncState, coversHistory, type HistoryRange } from './conversation_sync_state'
import type { HistoryMode } from './history_request'

const { compare, later } = MessagePosition

/** What a page of the server's history says of the stretch that it covers. All positions are message ids. */
export interface HistoryPageBounds {
  readonly mode: HistoryMode
  /** In any order. */
  readonly messageIds: readonly string[]
  /** Where the walk came from: the end of what the device has below, and the start of what it has above. */
  readonly fromMessageId: string | null
  readonly beforeMessageId: string | null
  /** The newest message when the walk began. */
  readonly snapshotUpperMessageId: string | null
  /** Up to where the page goes, in the direction of the walk, when there is more. */
  readonly nextCursorMessageId: string | null
  readonly continuationToken: string | null
  readonly hasMore: boolean
  /** The server stopped looking before the page was full. */
  readonly scanIncomplete: boolean
}

/** What the device knows of a conversation with the page in it. */
export function withHistoryPage(
  state: ConversationSyncState,
  page: HistoryPageBounds,
): ConversationSyncState {
  // Whoever reads back from the newest end begins there, and not where an earlier walk has stopped.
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

/** Everything from the one message to the other is here now. */
export function withRange(state: ConversationSyncState, lower: string, upper: string): ConversationSyncState {
  if (compare(lower, upper) > 0) throw new RangeError('Invalid queried interval')
  return { ...state, ...withNewestGap(merged([...state.ranges, [lower, upper]])) }
}

const isNewestEnd = ({ mode }: HistoryPageBounds) => mode === 'latest' || mode === 'jump'

type Changes = Partial<ConversationSyncState>

/** A page of a walk that the device leads itself, in any direction. */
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
    // There is nothing before this page, and so nothing between it and what is known to be older.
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

/** A page with which the server fills the newest hole, or goes on downwards, by itself. */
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

/** A conversation that was empty has no beginning yet: what it is filled with may have more before it. */
const isBeginningKnown = ({ historyExhausted, ranges }: ConversationSyncState) =>
  historyExhausted && ranges.length > 0

/** Whoever reads upwards from newer messages can fill what a walk towards them has left. */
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

/** In order, with those that overlap or touch as one. Neighbours stay two: something may lie between them. */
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
