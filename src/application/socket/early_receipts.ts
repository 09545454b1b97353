import { MessagePosition } from '@/domain/chat/messages/message_position'
import type { OrdinarySeenRange, OutgoingTimedSeen } from '@/domain/chat/messages/seen_receipt_repository'
import type { MonotonicClock } from '@/domain/device/monotonic_clock'
import type { PendingSeenSession } from './pending_seen_session'

const longestWait = 60_000
const most = 10_000
const mostRanges = 1_000

export interface EarlyReceipt {
  readonly receipt: OutgoingTimedSeen
  /** The sign-in during which the receipt came. */
  readonly session: PendingSeenSession
  readonly deadline: number
}

interface EarlyRange {
  readonly accountId: string
  readonly peerId: string
  readonly from: Uint8Array
  readonly to: Uint8Array
  readonly seenAt: number
  readonly deadline: number
}

type Key = Pick<OutgoingTimedSeen, 'accountId' | 'peerId' | 'messageId'>

/** Keeps receipts for messages that this device does not know yet, oldest first. Each waits a minute at most. */
export class EarlyReceipts {
  private readonly waiting = new Map<string, EarlyReceipt>()
  private readonly ranges: EarlyRange[] = []

  constructor(private readonly clock: MonotonicClock) {}

  /** Adds a receipt and returns it. If there is one for the message already, that one counts and is returned. */
  add(receipt: OutgoingTimedSeen, session: PendingSeenSession, arrivedAt: number | null): EarlyReceipt {
    const known = this.find(receipt)
    if (known) return known
    const now = this.clock.elapsedMilliseconds
    for (const [key, { deadline }] of this.waiting) {
      if (deadline > now && this.waiting.size < most) break
      this.waiting.delete(key)
    }
    const early = { receipt, session, deadline: (arrivedAt ?? now) + longestWait }
    this.waiting.set(keyOf(receipt), early)
    return early
  }

  /** Returns null if there is no receipt, its time is over, or its account has signed out or in again since. */
  find(key: Key): EarlyReceipt | null {
    const early = this.waiting.get(keyOf(key))
    if (!early) return null
    if (early.deadline > this.clock.elapsedMilliseconds && early.session.isCurrent()) return early
    this.waiting.delete(keyOf(key))
    return null
  }

  remove(key: Key): void {
    this.waiting.delete(keyOf(key))
  }

  /** Notes that the peer has seen a range of ordinary (not timed) messages. Some may not be known here yet. */
  addRange({ senderUserId, receiverUserId, fromMessageId, toMessageId }: OrdinarySeenRange, seenAt: number) {
    const [from, to] = [MessagePosition.key(fromMessageId), MessagePosition.key(toMessageId)]
    const now = this.clock.elapsedMilliseconds
    const firstAwaited = this.ranges.findIndex(({ deadline }) => deadline > now)
    this.ranges.splice(0, firstAwaited < 0 ? this.ranges.length : firstAwaited)
    if (this.ranges.length === mostRanges) this.ranges.shift()
    const deadline = now + longestWait
    this.ranges.push({ accountId: senderUserId, peerId: receiverUserId, from, to, seenAt, deadline })
  }

  /** Returns when the peer has seen this ordinary message; null if no range of the last minute contains the message. */
  findSeenAt({ accountId, peerId, messageId }: Key): number | null {
    const position = MessagePosition.key(messageId)
    const now = this.clock.elapsedMilliseconds
    const found = this.ranges.find(
      (range) =>
        range.accountId === accountId &&
        range.peerId === peerId &&
        range.deadline > now &&
        MessagePosition.compareKeys(range.from, position) <= 0 &&
        MessagePosition.compareKeys(position, range.to) <= 0,
    )
    return found?.seenAt ?? null
  }
}

const keyOf = ({ accountId, peerId, messageId }: Key) => `${accountId} ${peerId} ${messageId}`
