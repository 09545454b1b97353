import { expect, it } from 'vitest'
import { emptyChat } from '@/domain/chat/chats/chat_preview'
import { type Attention, firstStanding, meantOrder, settle } from './steady_rows'

const chatsOf = (peerIds: string) =>
  [...peerIds].map((peerId, row) => ({ ...emptyChat('account', peerId), row, preview: null }))
const order = (rows: readonly { peerId: string }[] | null) => rows?.map(({ peerId }) => peerId).join('')

/** At `time`, in milliseconds, the chats arrive in this order. A new order becomes visible 20 ms later. */
type Event = [time: number, chats: string, attention?: Attention]

function follow(first: string, events: readonly Event[]) {
  let standing = { ...firstStanding(chatsOf(first)), seenAt: 0 }
  for (const [time, chats, attention = 'atTop'] of events) {
    const next = settle(standing, chatsOf(chats), attention, time)
    standing = next.seenAt === Number.POSITIVE_INFINITY ? { ...next, seenAt: time + 20 } : next
  }
  return standing
}

it.each<[what: string, events: Event[], stands: string]>([
  ['gives way at once at first', [[30, 'cab']], 'cab'],
  [
    'rests after that',
    [
      [30, 'cab'],
      [2_029, 'bca'],
    ],
    'cab',
  ],
  [
    'moves when it has rested',
    [
      [30, 'cab'],
      [2_030, 'bca'],
    ],
    'bca',
  ],
  [
    'lets go at once of what was deleted',
    [
      [30, 'cab'],
      [40, 'ba'],
    ],
    'ba',
  ],
  ['stands still under a finger', [[5_000, 'ca', 'touching']], 'abc'],
  ['stands still for who looks further down', [[5_000, 'cab', 'furtherDown']], 'abc'],
  ['closes gaps for them', [[5_000, 'ca', 'furtherDown']], 'ac'],
  [
    'does not rest while nobody looks',
    [
      [30, 'cab'],
      [40, 'bca', 'elsewhere'],
    ],
    'bca',
  ],
  [
    'keeps the place of what was read later',
    [
      [30, 'abcde', 'touching'],
      [40, 'abced', 'touching'],
    ],
    'abcde',
  ],
])('a list %s', (_, events, stands) => {
  expect(order(follow('abc', events).rows)).toBe(stands)
})

it.each<[what: string, events: Event[], touchedAt: number, meant: string | undefined]>([
  ['right after a movement means the order before', [[500, 'cab']], 600, 'abc'],
  ['before the movement can be seen as well', [[500, 'cab']], 505, 'abc'],
  ['once the new order could be aimed at means that', [[500, 'cab']], 720, undefined],
  ['never means an order that was there for a moment only', [[30, 'cab']], 60, undefined],
  [
    'means the last order that could be aimed at',
    [
      [500, 'cab'],
      [530, 'ba'],
    ],
    560,
    'abc',
  ],
  ['never means what stood there before its user came back', [[500, 'cab', 'elsewhere']], 560, undefined],
])('a touch %s', (_, events, touchedAt, meant) => {
  expect(order(meantOrder(follow('abc', events), touchedAt))).toBe(meant)
})
