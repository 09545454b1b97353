/*
 * Checks the sender's deadline for receipts that come in time, late or live, and the upper limit
 * of the receiver's deadline.
 */
import { expect, it } from 'vitest'
import { latestTime, receiverDeadline, SenderTimedMessageExpiration } from './timed_message_expiration'

const now = 10_000_000

// Seconds relative to `now`. Seen at -60 and sent at -65, the message waited 5 of its 30 seconds,
// so 25 remain from now. With a lifetime of 3600 and a wait of 10, the remaining 3590 are cut to
// 300.
it.each([
  ['a receipt in time', { seen: -10, ttl: 30 }, 20],
  ['a time in the future, because the clock of the peer is ahead', { seen: 100, ttl: 30 }, 30],
  ['a late receipt, with what was left of the lifetime', { seen: -60, sent: -65, ttl: 30 }, 25],
  ['a late receipt, with five minutes at most', { seen: -7200, sent: -7210, ttl: 3600 }, 300],
  [
    'a late receipt for a message that was seen after more than its lifetime',
    { seen: -60, sent: -100, ttl: 30 },
    -30,
  ],
  ['a late receipt without a time of sending', { seen: -60, ttl: 30 }, -30],
  ['a live receipt', { seen: -60, ttl: 30, live: -1 }, 29],
])('deadline for %s', (_, { seen, sent, ttl, live }: Record<string, number | undefined>, expected) => {
  const at = (seconds: number) => now + seconds * 1000
  const deadline = SenderTimedMessageExpiration.deadline({
    sentAt: sent === undefined ? null : at(sent),
    seenAt: at(seen ?? 0),
    ttlSeconds: ttl ?? 0,
    liveReceiptArrivalMillis: live === undefined ? null : at(live),
    clock: () => now,
  })
  expect(deadline).toBe(at(expected))
})

it('never exceeds the latest moment that a date can hold', () => {
  // The lifetime alone is already cut to `latestTime`, so adding `now` exceeds it and the sum is
  // cut again.
  expect(receiverDeadline(now, Number.MAX_SAFE_INTEGER)).toBe(latestTime)
})
