import type { GapBound, PendingMessageGap } from '@/domain/chat/messages/pending_message_gap'

/** Fewer messages than this between two gaps are asked about together with them. */
const mostRowsBetween = 5

/** Neighbouring gaps as one. They come by receiver and in order, as the repository gives them. */
export function mergeGaps(gaps: readonly PendingMessageGap[]): PendingMessageGap[] {
  const merged: PendingMessageGap[] = []
  for (const gap of gaps) {
    const last = merged.at(-1)
    if (last && areNeighbours(last, gap)) merged[merged.length - 1] = { ...last, end: gap.end }
    else merged.push(gap)
  }
  return merged
}

/** A message that both sides know, as the service wants to hear of it. */
export function describeBound(bound: GapBound | null): { messageId: string; sendDateTime: number } | null {
  return bound && { messageId: bound.messageId, sendDateTime: bound.sentAt }
}

function areNeighbours(a: PendingMessageGap, b: PendingMessageGap): boolean {
  if (a.receiverId !== b.receiverId || !a.end || !b.start) return false
  const between = b.start.rowSeq - a.end.rowSeq - 1
  return between >= -1 && between <= mostRowsBetween
}
