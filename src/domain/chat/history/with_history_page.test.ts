import { describe, expect, it } from 'vitest'
import { messageId } from '@/domain/test/sample_ids'
import { type ConversationSyncState, emptySyncState, isOlderHistoryComplete } from './conversation_sync_state'
import type { HistoryMode } from './history_request'
import { firstPlace, type HistoryWish, nextPlace } from './history_walk'
import { type HistoryPageBounds, withHistoryPage, withRange } from './with_history_page'

type Numbers<T> = { [K in keyof T]?: T[K] extends string | null ? number | null : T[K] }

const idOf = (n: number | null) => (n === null ? null : messageId(n))
const ranges = (...all: [number, number][]) =>
  all.map(([lower, upper]) => [messageId(lower), messageId(upper)] as const)

/** Replaces the numbers in a state or page by the ids of these messages. */
const named = (values: object) =>
  Object.fromEntries(
    Object.entries(values).map(([key, value]) => [key, typeof value === 'number' ? idOf(value) : value]),
  )

const stateOf = (values: Numbers<Omit<ConversationSyncState, 'ranges'>>, ...held: [number, number][]) => ({
  ...emptySyncState('n'),
  ranges: ranges(...held),
  ...named(values),
})

type PageValues = Numbers<Omit<HistoryPageBounds, 'messageIds' | 'mode' | 'continuationToken'>>

const pageOf = (
  mode: HistoryMode,
  messages: number[],
  values: PageValues & { token?: string } = {},
): HistoryPageBounds => ({
  mode,
  messageIds: messages.map(messageId),
  fromMessageId: null,
  beforeMessageId: null,
  snapshotUpperMessageId: null,
  nextCursorMessageId: null,
  continuationToken: values.token ?? null,
  hasMore: false,
  scanIncomplete: false,
  ...named(values),
})

describe('withHistoryPage', () => {
  it.each<[string, ReturnType<typeof stateOf>, HistoryPageBounds, object]>([
    [
      'the newest messages of a new conversation',
      stateOf({}),
      pageOf('latest', [7, 9, 8], { snapshotUpperMessageId: 9, hasMore: true, nextCursorMessageId: 7 }),
      { ranges: ranges([7, 9]), forwardCursor: messageId(9), historyExhausted: false, gapLower: null },
    ],
    [
      'the newest messages of a conversation that was empty before',
      stateOf({ historyExhausted: true }),
      pageOf('latest', [7, 8, 9], { snapshotUpperMessageId: 9, hasMore: true, nextCursorMessageId: 7 }),
      { ranges: ranges([7, 9]), historyExhausted: false },
    ],
    [
      'newer messages, with further pages to come',
      stateOf({}, [1, 3]),
      pageOf('forward', [4, 5], {
        fromMessageId: 3,
        nextCursorMessageId: 5,
        snapshotUpperMessageId: 9,
        hasMore: true,
      }),
      {
        ranges: ranges([1, 5]),
        forwardCursor: messageId(5),
        forwardSnapshot: messageId(9),
        hasMoreNewer: true,
      },
    ],
    [
      'the last page of newer messages, which ends at the newest one of the first page',
      stateOf({ hasMoreNewer: true }, [1, 5]),
      pageOf('forward', [6], { fromMessageId: 5, snapshotUpperMessageId: 9 }),
      { ranges: ranges([1, 9]), hasMoreNewer: false },
    ],
    [
      'a jump to the newest messages, which leaves a gap',
      stateOf({}, [1, 3]),
      pageOf('jump', [8, 9], { snapshotUpperMessageId: 9, hasMore: true, nextCursorMessageId: 8 }),
      { ranges: ranges([1, 3], [8, 9]), gapLower: messageId(3), gapBefore: messageId(8) },
    ],
    [
      'older messages that fill a gap',
      stateOf({ gapLower: 3, gapBefore: 8 }, [1, 3], [8, 9]),
      pageOf('backward', [5, 4], { beforeMessageId: 8, fromMessageId: 3 }),
      { ranges: ranges([1, 9]), gapLower: null, historyExhausted: false },
    ],
    [
      'older messages that fill what pages of newer ones have left open',
      stateOf({ hasMoreNewer: true, forwardCursor: 5, forwardSnapshot: 8 }, [1, 5]),
      pageOf('backward', [6, 7, 8], { beforeMessageId: 9, fromMessageId: 5 }),
      { ranges: ranges([1, 9]), hasMoreNewer: false },
    ],
    [
      'the first message of the conversation, before which nothing is missing',
      stateOf({}, [2, 3], [8, 9]),
      pageOf('backward', [1], { beforeMessageId: 8 }),
      { ranges: ranges([1, 9]), historyExhausted: true },
    ],
    [
      'an empty page, because the server has not searched far enough',
      stateOf({}),
      pageOf('latest', [], { scanIncomplete: true, hasMore: true, token: 'later' }),
      { ranges: [], hasMoreNewer: true, forwardSnapshot: null, continuations: { latest: 'later' } },
    ],
    [
      'an empty page of older messages',
      stateOf({}, [6, 9]),
      pageOf('history', [], { beforeMessageId: 6, nextCursorMessageId: 4, hasMore: true }),
      { ranges: ranges([4, 9]), historyCursor: messageId(4), historyExhausted: false },
    ],
    [
      'older messages within a gap',
      stateOf({ gapLower: 2, gapBefore: 8 }, [1, 2], [8, 9]),
      pageOf('history', [6, 7], { beforeMessageId: 8, nextCursorMessageId: 6, hasMore: true }),
      { ranges: ranges([1, 2], [6, 9]), gapLower: messageId(2), gapBefore: messageId(6) },
    ],
    [
      'messages for a gap, with further pages to come',
      stateOf({ gapLower: 4 }, [1, 5]),
      pageOf('catchup', [8, 9], { fromMessageId: 3, nextCursorMessageId: 8, hasMore: true }),
      { ranges: ranges([1, 5], [8, 9]), gapLower: messageId(3), gapBefore: messageId(8) },
    ],
    [
      'the last messages for a gap',
      stateOf({ gapLower: 5, gapBefore: 8 }, [1, 5], [8, 9]),
      pageOf('catchup', [6, 7], { fromMessageId: 5, beforeMessageId: 8 }),
      { ranges: ranges([1, 9]), gapLower: null, gapBefore: null },
    ],
  ])('updates the state: %s', (_, state, page, expected) => {
    expect(withHistoryPage(state, page)).toMatchObject(expected)
  })

  it('replaces the token of the same mode, and removes all tokens after a page with the newest messages', () => {
    const state = { ...stateOf({}), continuations: { forward: 'old', backward: 'other' } }
    expect(withHistoryPage(state, pageOf('forward', [])).continuations).toEqual({ backward: 'other' })
    expect(withHistoryPage(state, pageOf('latest', [])).continuations).toEqual({})
  })
})

it('merges ranges that overlap, and leaves the others apart', () => {
  const state = stateOf({}, [1, 2], [6, 7])
  expect(withRange(state, messageId(2), messageId(4))).toMatchObject({
    ranges: ranges([1, 4], [6, 7]),
    gapLower: messageId(4),
    gapBefore: messageId(6),
  })
  expect(withRange(state, messageId(2), messageId(6)).ranges).toEqual(ranges([1, 7]))
  expect(() => withRange(state, messageId(2), messageId(1))).toThrow(RangeError)
})

it.each<[isExhausted: boolean, held: [number, number][], cursor: number | null, isComplete: boolean]>([
  [true, [], null, true],
  [true, [[1, 3]], null, true],
  [
    true,
    [
      [1, 3],
      [5, 6],
    ],
    null,
    false,
  ],
  [
    true,
    [
      [1, 3],
      [5, 6],
    ],
    3,
    true,
  ],
  [
    true,
    [
      [1, 3],
      [5, 6],
    ],
    5,
    false,
  ],
  [false, [[1, 3]], 1, false],
])(
  'beginning known: %s, ranges %j: the history before %s is complete: %s',
  (isExhausted, held, cursor, isComplete) => {
    expect(isOlderHistoryComplete(stateOf({ historyExhausted: isExhausted }, ...held), idOf(cursor))).toBe(
      isComplete,
    )
  },
)

describe('a request for history', () => {
  const behind = stateOf({ hasMoreNewer: true, forwardCursor: 5, forwardSnapshot: 9 }, [1, 3])
  const withHole = stateOf({}, [1, 3], [6, 9])

  it.each<[wish: HistoryWish, state: ReturnType<typeof stateOf>, expected: object]>([
    [{ kind: 'jump' }, stateOf({}, [1, 3]), { mode: 'jump', fromMessageId: null }],
    [{ kind: 'catchup' }, stateOf({}), { mode: 'latest' }],
    [{ kind: 'catchup' }, stateOf({}, [1, 3]), { mode: 'forward', fromMessageId: messageId(3) }],
    [{ kind: 'catchup' }, behind, { mode: 'latest' }],
    [{ kind: 'newer' }, behind, { fromMessageId: messageId(5), snapshotUpperMessageId: messageId(9) }],
    [
      { kind: 'older', before: messageId(8) },
      withHole,
      { mode: 'backward', cursorMessageId: messageId(6), fromMessageId: messageId(3) },
    ],
    [{ kind: 'older', before: messageId(5) }, withHole, { cursorMessageId: messageId(6) }],
    [{ kind: 'older', before: messageId(5) }, stateOf({}, [1, 3]), { cursorMessageId: messageId(5) }],
    [
      { kind: 'older', before: messageId(8) },
      { ...withHole, continuations: { backward: 'here' } },
      { mode: 'backward', cursorMessageId: null, fromMessageId: null, continuationToken: 'here' },
    ],
    // The last request has stopped at an older message, so its token does not continue here.
    [
      { kind: 'older', before: messageId(8) },
      { ...withHole, historyCursor: messageId(2), continuations: { backward: 'there' } },
      { cursorMessageId: messageId(6), continuationToken: null },
    ],
  ])('begins at the right place for %j', (wish, state, expected) => {
    expect(firstPlace(state, wish)).toMatchObject(expected)
  })

  const more = { hasMore: true, nextCursorMessageId: 5, fromMessageId: 3, snapshotUpperMessageId: 9 }

  it.each<[page: HistoryPageBounds, index: number, expected: object | null]>([
    [
      pageOf('forward', [4, 5], more),
      6,
      { cursorMessageId: messageId(5), fromMessageId: messageId(3), snapshotUpperMessageId: messageId(9) },
    ],
    [pageOf('forward', [4, 5], more), 7, null],
    [pageOf('forward', [4, 5], { ...more, hasMore: false }), 0, null],
    [pageOf('forward', [4, 5], { ...more, token: 't' }), 0, { continuationToken: 't', fromMessageId: null }],
    [pageOf('backward', [4, 5], { ...more, token: 't' }), 0, null],
    [pageOf('latest', [], { ...more, scanIncomplete: true, token: 't' }), 0, { mode: 'latest' }],
    [pageOf('latest', [], { ...more, scanIncomplete: true }), 0, null],
  ])('continues correctly after %j with the index %s', (page, pageIndex, expected) => {
    const next = nextPlace({ ...page, pageIndex })
    if (expected) expect(next).toMatchObject(expected)
    else expect(next).toBeNull()
  })
})
