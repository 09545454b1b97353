/** The latest moment that a date can hold, in milliseconds since the epoch. */
export const latestTime = 8_640_000_000_000_000

/** Whether a message can have been seen at this time. The time comes from a peer, so it can be any number. */
export function isPossibleTime(time: number | null | undefined): time is number {
  return typeof time === 'number' && time > 0 && time <= latestTime
}

/** In milliseconds: the most extra time that a sender gets if the receipt comes too late. */
const longestExtraTime = 300_000

/** Returns when a timed message disappears from the receiver's device. The peer may have chosen a huge lifetime. */
export function receiverDeadline(seenAt: number, ttlSeconds: number): number {
  return Math.min(seenAt + lifetime(ttlSeconds), latestTime)
}

/**
 * Computes when a timed message disappears from the sender's device. If the receipt arrives only after that, the sender
 * gets some more time to notice it: the lifetime without the time that the message waited to be seen, but at most five
 * minutes.
 */
export const SenderTimedMessageExpiration = {
  deadline(message: {
    /** If this is null, the sender gets no extra time. */
    sentAt: number | null
    seenAt: number
    ttlSeconds: number
    /** When the receipt arrived, if the peer had just sent it: the lifetime begins then. */
    liveReceiptArrivalMillis: number | null
    /** Called only if `liveReceiptArrivalMillis` is null. */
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
