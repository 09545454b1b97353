import { FormatException } from '@/core/exceptions/format_exception'
import { hexToBytes } from '@/platform/files/bytes'
import { latestTime } from './timed_message_expiration'

/** The server's ids are UUIDs of version 1, which contain the time at which they were created. */
const idPattern = /^[0-9a-f]{8}-[0-9a-f]{4}-1[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/i

/** The ids count steps of 100 ns from the start of the Gregorian calendar. This is their number at the Unix epoch. */
const epochTicks = BigInt('122192928000000000')
const latestTicks = BigInt('0x0fffffffffffffff')

/**
 * Compares the positions of messages. An id becomes a key of 16 bytes that sorts, here and in SQL, as the server sorts
 * its messages. A message without an id gets a provisional key from the time at which it was sent.
 */
export const MessagePosition = {
  /** Throws a `FormatException` if the text is not an id of the server. */
  key(messageId: string): Uint8Array<ArrayBuffer> {
    if (!idPattern.test(messageId)) throw new FormatException('Expected a version-1 message UUID')
    const [low = '', middle = '', high = '', ...rest] = messageId.split('-')
    const key = hexToBytes(high + middle + low + rest.join(''))
    // The server compares the last eight bytes as signed ones.
    for (let i = 8; i < 16; i++) key[i] = (key[i] ?? 0) ^ 0x80
    return key
  },

  keyOrNull(messageId: string | null): Uint8Array<ArrayBuffer> | null {
    return messageId !== null && idPattern.test(messageId) ? MessagePosition.key(messageId) : null
  },

  provisional(sentAt: number): Uint8Array<ArrayBuffer> {
    const time = Math.trunc(Math.max(-latestTime, Math.min(sentAt, latestTime)))
    const ticks = BigInt(time) * BigInt(10_000) + epochTicks
    const possible = ticks < 0 ? BigInt(0) : ticks > latestTicks ? latestTicks : ticks
    const key = hexToBytes(possible.toString(16).padStart(16, '0').padEnd(32, '0'))
    key[0] = (key[0] ?? 0) | 0x10
    return key
  },

  compareKeys(a: Uint8Array, b: Uint8Array): number {
    const length = Math.min(a.length, b.length)
    for (let i = 0; i < length; i++) {
      const difference = (a[i] ?? 0) - (b[i] ?? 0)
      if (difference !== 0) return Math.sign(difference)
    }
    return Math.sign(a.length - b.length)
  },

  compare(a: string, b: string): number {
    return MessagePosition.compareKeys(MessagePosition.key(a), MessagePosition.key(b))
  },

  /** Returns the first id if both are equal. An id is always later than null. */
  later(a: string | null, b: string | null): string | null {
    if (a === null || b === null) return a ?? b
    return MessagePosition.compare(a, b) >= 0 ? a : b
  },

  /** Compares two messages that may still lack an id. */
  compareHeads(a: Head, b: Head): number {
    return MessagePosition.compareKeys(headKey(a), headKey(b))
  },

  /** Compares two chats by their last activity: by the time, then by the message. */
  compareActivity(a: Activity, b: Activity): number {
    if (a.time !== b.time) return Math.sign(a.time - b.time)
    if (a.messageId === null || b.messageId === null) {
      return Number(a.messageId !== null) - Number(b.messageId !== null)
    }
    return MessagePosition.compare(a.messageId, b.messageId)
  },
}

interface Head {
  readonly messageId: string | null
  readonly sentAt: number
}

interface Activity {
  readonly time: number
  readonly messageId: string | null
}

function headKey({ messageId, sentAt }: Head): Uint8Array {
  return messageId === null ? MessagePosition.provisional(sentAt) : MessagePosition.key(messageId)
}
