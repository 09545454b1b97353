/** The latest moment that a date can hold, in milliseconds since the epoch. */
export const latestTime = 8_640_000_000_000_000

/** Whether a message can have been seen then: the time comes from a peer. */
export function isPossibleTime(time: number | null | undefined): time is number {
  return typeof time === 'number' && time > 0 && time <= latestTime
}

/** What a receipt that came too late leaves the sender at most. */
const longestExtraTime = 300_000

/** When a timed message disappears from the device of the one who has seen it. The lifetime comes from a peer. */
export function receiverDeadline(seenAt: number, ttlSeconds: number): number {
  return Math.min(seenAt + lifetime(ttlSeconds), latestTime)
}

/**
 * When it disappears from the sender's device. The receipt can come long after the message was seen, so the
 * sender gets some time to notice it: as much as was left when it was seen, but not more than five minutes.
 */
export const SenderTimedMessageExpiration = {
  deadline(message: {
    /** Null leaves out the extra time. */
    sentAt: number | null
    seenAt: number
    ttlSeconds: number
    /** When a receipt came in that was sent just then: the lifetime begins with it. */
    liveReceiptArrivalMillis: number | null
    /** Asked only when there is no such receipt. */
    clock: () => number
  }): number {
    const { sentAt, seenAt, ttlSeconds, liveReceiptArrivalMillis } = message
    const life = lifetime(ttlSeconds)
    if (liveReceiptArrivalMillis !== null) return Math.min(liveReceiptArrivalMillis + life, latestTime)
    const now = message.clock()
    const deadline = Math.min(seenAt + life, latestTime)
    // The peer's clock can be ahead of this one.
    if (deadline > now) return Math.min(now + life, deadline)
    const wait = isPossibleTime(sentAt) ? seenAt - sentAt : -1
    if (wait < 0 || wait >= life) return deadline
    return Math.min(now + Math.min(life - wait, longestExtraTime), latestTime)
  },
}

function lifetime(ttlSeconds: number): number {
  return Math.min(ttlSeconds, latestTime / 1000) * 1000
}
