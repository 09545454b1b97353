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
  ['takes the first new order at once', [[30, 'cab']], 'cab'],
  [
    'keeps a new order for two seconds',
    [
      [30, 'cab'],
      [2_029, 'bca'],
    ],
    'cab',
  ],
  [
    'takes another order after two seconds',
    [
      [30, 'cab'],
      [2_030, 'bca'],
    ],
    'bca',
  ],
  [
    'removes deleted chats at once',
    [
      [30, 'cab'],
      [40, 'ba'],
    ],
    'ba',
  ],
  ['does not change under a finger', [[5_000, 'ca', 'touching']], 'abc'],
  ['keeps its order while the user looks further down', [[5_000, 'cab', 'furtherDown']], 'abc'],
  ['removes deleted chats even while the user looks further down', [[5_000, 'ca', 'furtherDown']], 'ac'],
  [
    'takes every new order while it is out of sight',
    [
      [30, 'cab'],
      [40, 'bca', 'elsewhere'],
    ],
    'bca',
  ],
  [
    'keeps chats in place under a finger, even those that were loaded later',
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
  ['right after a change is meant for the order before', [[500, 'cab']], 600, 'abc'],
  ['before the new order is visible is meant for the old one, too', [[500, 'cab']], 505, 'abc'],
  ['is meant for the new order once the user could aim at it', [[500, 'cab']], 720, undefined],
  ['is never meant for an order that was visible only for a moment', [[30, 'cab']], 60, undefined],
  [
    'is meant for the last order at which the user could aim',
    [
      [500, 'cab'],
      [530, 'ba'],
    ],
    560,
    'abc',
  ],
  ['is never meant for an order from before the user came back', [[500, 'cab', 'elsewhere']], 560, undefined],
])('a touch %s', (_, events, touchedAt, meant) => {
  expect(order(meantOrder(follow('abc', events), touchedAt))).toBe(meant)
})
