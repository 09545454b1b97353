import { describe, expect, it } from 'vitest'
import { emptySyncState, type HistoryRange } from '@/domain/chat/history/conversation_sync_state'
import { messageId } from '@/domain/test/sample_ids'
import { judgeOlderPage, upToGap } from './older_history'

const range = (lower: number, upper: number): HistoryRange => [messageId(lower), messageId(upper)]
const page = (...ids: number[]) => ids.map((n) => ({ messageId: n === 0 ? null : messageId(n) }))
const state = { ...emptySyncState('n'), ranges: [range(1, 4), range(7, 10)] }

describe('a stored page before message 9', () => {
  it.each([
    ['lies within a range without gaps', page(8, 7), 'show'],
    ['ends with a draft', page(8, 7, 0), 'show'],
    ['reaches over a gap', page(8, 7, 4), 'fetch'],
    ['is empty', page(), 'fetch'],
    ['contains only drafts', page(0), 'show'],
  ])('that %s: $2', (_, found, judgement) => {
    expect(judgeOlderPage(found, { messageId: messageId(9) }, state)).toBe(judgement)
  })

  it('is the last one if the server has no older messages', () => {
    const whole = { ...state, ranges: [range(1, 10)], historyExhausted: true }
    expect(judgeOlderPage(page(), { messageId: messageId(9) }, whole)).toBe('complete')
    expect(judgeOlderPage(page(0, 8), { messageId: messageId(9) }, whole)).toBe('show')
  })

  it('can be read without a connection, down to the next gap', () => {
    const found = page(8, 0, 7, 6, 4)
    expect(upToGap(found, { messageId: messageId(9) }, state)).toEqual(page(8, 0, 7, 6))
    expect(upToGap(found, { messageId: messageId(9) }, { ranges: [range(9, 9)] })).toEqual(found)
  })
})
