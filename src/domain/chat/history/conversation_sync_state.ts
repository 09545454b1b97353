import { isTrue, list, mapOf, object, text } from '@/core/json/json_reader'
import { MessagePosition } from '../messages/message_position'

/** A stretch of history without holes, from its oldest to its newest message. */
export type HistoryRange = readonly [lower: string, upper: string]

/**
 * Which stretches of a conversation's history this device holds, and where it goes on fetching. All positions are
 * message ids of the server.
 */
export interface ConversationSyncState {
  /** The file that this is true of: nothing of it holds for a new one. */
  readonly namespace: string
  /** From the oldest to the newest; no two overlap. */
  readonly ranges: readonly HistoryRange[]
  /** The newest hole: from the end of the range below it to the start of the one above it. */
  readonly gapLower: string | null
  readonly gapBefore: string | null
  /** The newest message that the server counted when it began to fill the hole. */
  readonly snapshotUpper: string | null
  readonly historyCursor: string | null
  /** There is nothing older. */
  readonly historyExhausted: boolean
  /** The newest message that the server is known to have. */
  readonly serverHead: string | null
  readonly forwardCursor: string | null
  /** Up to where the walk towards newer messages goes. */
  readonly forwardSnapshot: string | null
  readonly hasMoreNewer: boolean
  /** A message that the server has and this device lacks: proof that history must be fetched again. */
  readonly confirmedRecoveryHead: string | null
  /** Where the server goes on, by the mode of the walk. */
  readonly continuations: Readonly<Record<string, string>>
}

export function emptySyncState(namespace: string): ConversationSyncState {
  return {
    namespace,
    ranges: [],
    gapLower: null,
    gapBefore: null,
    snapshotUpper: null,
    historyCursor: null,
    historyExhausted: false,
    serverHead: null,
    forwardCursor: null,
    forwardSnapshot: null,
    hasMoreNewer: false,
    confirmedRecoveryHead: null,
    continuations: {},
  }
}

export const readConversationSyncState = object<ConversationSyncState>((field) => ({
  namespace: field('namespace', text),
  ranges: field('ranges', list(readRange), []),
  gapLower: field('gapLower', text, null),
  gapBefore: field('gapBefore', text, null),
  snapshotUpper: field('snapshotUpper', text, null),
  historyCursor: field('historyCursor', text, null),
  historyExhausted: field('historyExhausted', isTrue),
  serverHead: field('serverHead', text, null),
  forwardCursor: field('forwardCursor', text, null),
  forwardSnapshot: field('forwardSnapshot', text, null),
  hasMoreNewer: field('hasMoreNewer', isTrue),
  confirmedRecoveryHead: field('confirmedRecoveryHead', text, null),
  continuations: field('continuations', mapOf(text), {}),
}))

function readRange(value: unknown, name?: string): HistoryRange {
  const [lower, upper] = list(text)(value, name)
  return [text(lower, name), text(upper, name)]
}

/** Whether everything from the one message to the other is here, both included. */
export function coversHistory(
  { ranges }: Pick<ConversationSyncState, 'ranges'>,
  upper: string,
  lower = upper,
): boolean {
  const { compare } = MessagePosition
  return (
    compare(lower, upper) <= 0 &&
    ranges.some(([start, end]) => compare(start, lower) <= 0 && compare(end, upper) >= 0)
  )
}

/** Up to where the newest stretch goes. */
export function newestHeldMessage({ ranges }: Pick<ConversationSyncState, 'ranges'>): string | null {
  return ranges.at(-1)?.[1] ?? null
}

/** Whether there is nothing to fetch before the message; without one, whether there are no holes at all. */
export function isOlderHistoryComplete(
  { historyExhausted, ranges }: Pick<ConversationSyncState, 'historyExhausted' | 'ranges'>,
  messageId: string | null,
): boolean {
  if (!historyExhausted) return false
  if (messageId === null) return ranges.length <= 1
  const [oldest] = ranges
  return oldest !== undefined && MessagePosition.compare(messageId, oldest[1]) <= 0
}
