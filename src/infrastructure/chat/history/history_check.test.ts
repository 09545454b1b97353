/*
 * Runs `explainsProjection` over a table of chats, comparing what each shows now with what it
 * showed at the start of the request, against one fixed fetch result.
 */
import { expect, it } from 'vitest'
import { emptySyncState } from '@/domain/chat/history/conversation_sync_state'
import { messageId } from '@/domain/test/sample_ids'
import { explainsProjection } from './history_check'

const id = (n: number | null) => (n === null ? null : messageId(n))
const shows = (visible: number | null, revision = 0, incoming: number | null = null) => ({
  visible: id(visible),
  revision,
  incoming: id(incoming),
})

type Shown = ReturnType<typeof shows> | null

// The fetched history ended with message 8 in revision 2, and 1 to 8 are stored. `start`: what the chat showed before.
it.each<[current: Shown, start: Shown, isExplained: boolean]>([
  [null, shows(5, 1), true],
  [shows(5, 1), shows(5, 1), true],
  [shows(5, 2), shows(5, 1), false],
  [shows(8, 2), shows(5, 1), true],
  [shows(8, 3), shows(5, 1), false],
  [shows(7), shows(5, 1), false],
  [shows(9), shows(9), false],
  [shows(5, 1, 6), shows(5, 1), true],
  [shows(5, 1, 7), shows(5, 1), false],
  [shows(null), null, true],
  [shows(null), shows(5, 1), false],
])('the history explains a chat with %j now, and %j before: %s', (current, projection, isExplained) => {
  // With `incomingMax` at 6, a chat whose newest incoming message is 6 passes, while 7 is later
  // and fails at once.
  const check = { projection, latest: id(8), latestRevision: 2, incomingMax: id(6) }
  // The single range ends at 8, so message 9 is not covered and stays unexplained even though the
  // chat showed it before.
  const state = { ...emptySyncState(''), ranges: [[messageId(1), messageId(8)] as const] }
  expect(explainsProjection(check, current, state)).toBe(isExplained)
})
