import type { GapBound, PendingMessageGap } from '@/domain/chat/messages/pending_message_gap'

/** Two gaps are merged into one if at most this many messages lie between them. */
const mostRowsBetween = 5

/** Merges neighbouring gaps (rows of unacknowledged messages). They must be sorted by receiver and position. */
export function mergeGaps(gaps: readonly PendingMessageGap[]): PendingMessageGap[] {
  const merged: PendingMessageGap[] = []
  for (const gap of gaps) {
    const last = merged.at(-1)
    if (last && areNeighbours(last, gap)) merged[merged.length - 1] = { ...last, end: gap.end }
    else merged.push(gap)
  }
  return merged
}

/** Describes a message that both sides know, in the format of the service. */
export function describeBound(bound: GapBound | null): { messageId: string; sendDateTime: number } | null {
  return bound && { messageId: bound.messageId, sendDateTime: bound.sentAt }
}

function areNeighbours(a: PendingMessageGap, b: PendingMessageGap): boolean {
  if (a.receiverId !== b.receiverId || !a.end || !b.start) return false
  const between = b.start.rowSeq - a.end.rowSeq - 1
  return between >= -1 && between <= mostRowsBetween
}
