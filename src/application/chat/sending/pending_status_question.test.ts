import { expect, it } from 'vitest'
import type { PendingMessageGap } from '@/domain/chat/messages/pending_message_gap'
import { mergeGaps } from './pending_status_question'

const bound = (rowSeq: number) => ({ localId: rowSeq, messageId: String(rowSeq), sentAt: rowSeq, rowSeq })
const gap = (start: number | null, end: number | null, receiverId = 'a'): PendingMessageGap => ({
  receiverId,
  start: start === null ? null : bound(start),
  end: end === null ? null : bound(end),
})

it.each<[string, PendingMessageGap[], PendingMessageGap[]]>([
  ['five messages between', [gap(null, 3), gap(9, 11)], [gap(null, 11)]],
  ['six messages between', [gap(1, 3), gap(10, null)], [gap(1, 3), gap(10, null)]],
  ['one after another', [gap(1, 3), gap(3, 5), gap(6, null)], [gap(1, null)]],
  ['two receivers', [gap(1, 3), gap(4, 5, 'b')], [gap(1, 3), gap(4, 5, 'b')]],
])('merges only gaps of one receiver with few messages between them: %s', (_, gaps, merged) => {
  expect(mergeGaps(gaps)).toEqual(merged)
})
