import { expect, it } from 'vitest'
import { messageId } from '@/domain/test/sample_ids'
import { coversHistory, emptySyncState, readConversationSyncState } from './conversation_sync_state'

it.each<[upper: number, lower: number, covers: boolean]>([
  [1, 1, true],
  [3, 3, true],
  [4, 4, false],
  [3, 1, true],
  [1, 3, false],
  [6, 2, false],
  [7, 7, false],
])('the ranges 1–3 and 5–6 cover the messages from %s down to %s: %s', (upper, lower, covers) => {
  const ranges = [
    [messageId(1), messageId(3)],
    [messageId(5), messageId(6)],
  ] as const
  expect(coversHistory({ ranges }, messageId(upper), messageId(lower))).toBe(covers)
})

it('reads the state that it has written, and states that lack fields', () => {
  const state = { ...emptySyncState('n'), ranges: [['a', 'b'] as const], continuations: { forward: 'c' } }
  expect(readConversationSyncState(JSON.parse(JSON.stringify(state)))).toEqual(state)
  expect(readConversationSyncState({ namespace: 'n', ranges: null })).toEqual(emptySyncState('n'))
})
