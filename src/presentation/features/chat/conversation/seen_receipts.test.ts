import { expect, it } from 'vitest'
import { messageId } from '@/domain/test/sample_ids'
import { shownMessage } from '../test/shown_message'
import { unseenMessages } from './seen_receipts'

it('finds ranges of messages without a timer, and single timed texts, but no timed files: these are seen only when opened', () => {
  const runs = [
    [shownMessage(9), shownMessage(8, { ttlSeconds: 30 }), shownMessage(7, { seenAt: 5 }), shownMessage(6)],
    [shownMessage(4, { senderId: 'me' }), shownMessage(3, { messageId: null })],
    [shownMessage(2, { ttlSeconds: 30, type: 'image' }), shownMessage(1)],
    [{ ...shownMessage(0, { ttlSeconds: 30 }), decryptionStatus: 'failed' as const }],
  ]
  expect(unseenMessages(runs)).toEqual({
    ordinary: [[messageId(9), messageId(6)], [messageId(1)]],
    timed: [messageId(8)],
  })
})
