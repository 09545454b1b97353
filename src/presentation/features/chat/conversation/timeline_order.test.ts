import { expect, it } from 'vitest'
import { messageId, sentAt } from '@/domain/test/sample_ids'
import { shownMessage } from '../test/shown_message'
import { findFirstBefore, type TimelineChange, withChanges } from './timeline_order'

const [first, second, third] = [shownMessage(1), shownMessage(2), shownMessage(3)]
const draft = shownMessage(9, { messageId: null })
const twin = shownMessage(8, { messageId: null, sentAt: draft.sentAt })
const edited = { ...second, revision: 1 }

it.each<[what: string, changes: TimelineChange[], result: number[]]>([
  ['new messages at both ends', [{ to: first }, { to: draft }, { to: twin }], [9, 8, 3, 2, 1]],
  ['the removal of a message', [{ from: third }], [2]],
  ['an edited message', [{ from: second, to: edited }], [3, 2]],
])('%s', (_, changes, result) => {
  const changed = withChanges([third, second], changes)
  expect(changed.map(({ localId }) => localId)).toEqual(result)
  for (const { to } of changes) if (to) expect(changed).toContain(to)
})

it('a draft moves to the place that the server has given it', () => {
  const later = shownMessage(10)
  const sent = shownMessage(9, { messageId: messageId(20), sentAt: sentAt(20) })
  expect(withChanges([later, draft, third], [{ from: draft, to: sent }])).toEqual([sent, later, third])
})

it.each([
  [3, 1],
  [1, 2],
  [9, 0],
])('the messages older than message %i begin at index %i', (n, place) => {
  expect(findFirstBefore([third, second], messageId(n))).toBe(place)
})
