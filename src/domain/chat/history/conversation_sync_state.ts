import { isTrue, list, mapOf, object, text } from '@/core/json/json_reader'
import { MessagePosition } from '../messages/message_position'

/** A range of the history without gaps: the ids of its oldest and its newest message. */
export type HistoryRange = readonly [lower: string, upper: string]

/**
 * Which ranges of a conversation's history are on this device, and where fetching continues. All positions are message
 * ids of the server.
 */
export interface ConversationSyncState {
  /** The id of the database that the state describes. In another database, the state is worthless. */
  readonly namespace: string
  /** From the oldest to the newest; no two overlap. */
  readonly ranges: readonly HistoryRange[]
  /** The newest gap: from the end of the range before it to the start of the range after it. */
  readonly gapLower: string | null
  readonly gapBefore: string | null
  /** The newest message that the server had when an earlier request for history began. */
  readonly snapshotUpper: string | null
  readonly historyCursor: string | null
  /** The first range begins with the first message of the conversation, so the server has nothing older. */
  readonly historyExhausted: boolean
  /** The newest message that the server is known to have. */
  readonly serverHead: string | null
  readonly forwardCursor: string | null
  /** The message at which fetching newer messages ends. */
  readonly forwardSnapshot: string | null
  readonly hasMoreNewer: boolean
  /** A message that the server has and this device lacks, which proves that history has to be fetched again. */
  readonly confirmedRecoveryHead: string | null
  /** Tokens with which the server continues earlier requests, by their `HistoryMode`. */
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

/** Whether all messages from `lower` to `upper` are on this device, including these two. */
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

/** Returns the last message of the newest range; null if there are no ranges. */
export function newestHeldMessage({ ranges }: Pick<ConversationSyncState, 'ranges'>): string | null {
  return ranges.at(-1)?.[1] ?? null
}

/** Whether everything before the message is on this device. For null, whether there are no gaps at all. */
export function isOlderHistoryComplete(
  { historyExhausted, ranges }: Pick<ConversationSyncState, 'historyExhausted' | 'ranges'>,
  messageId: string | null,
): boolean {
  if (!historyExhausted) return false
  if (messageId === null) return ranges.length <= 1
  const [oldest] = ranges
  return oldest !== undefined && MessagePosition.compare(messageId, oldest[1]) <= 0
}
