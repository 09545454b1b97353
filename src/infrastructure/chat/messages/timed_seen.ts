import { messageStatusValues } from '@/domain/chat/messages/message_status'
import {
  isPossibleTime,
  receiverDeadline,
  SenderTimedMessageExpiration,
} from '@/domain/chat/messages/timed_message_expiration'
import type {
  PrivateMessageChanges,
  PrivateMessageRow,
} from '@/infrastructure/database/tables/private_messages'

// What it changes in a message that it was seen. The end of a timed message is always written together with the
// time at which it was seen: one that is seen and has no end would stay for ever.

const status = messageStatusValues.seen

/** The user has seen a message of the peer. */
export function incomingSeen(message: PrivateMessageRow, seenAt: number): PrivateMessageChanges {
  const { ttl_seconds: ttl, expires_at } = message
  return {
    seen_at: seenAt,
    status,
    expires_at: expires_at ?? (ttl !== null && ttl > 0 ? receiverDeadline(seenAt, ttl) : null),
  }
}

/** The peer has seen a timed message of the user's. Null when that was known, or cannot be. */
export function outgoingSeen(
  message: PrivateMessageRow,
  seenAt: number,
  {
    now,
    liveReceiptArrivalMillis = null,
    isNew = false,
  }: { now: number; liveReceiptArrivalMillis?: number | null; isNew?: boolean },
): PrivateMessageChanges | null {
  const { ttl_seconds: ttlSeconds, expires_at } = message
  const isUnseen = message.seen_at === null && message.message_id !== null
  if (!isUnseen || ttlSeconds === null || ttlSeconds <= 0 || !isPossibleTime(seenAt)) return null
  // Nobody has looked at a message that is only just stored, so its user loses no time.
  const sentAt = isNew || message.server_order_key === null ? null : message.sent_at
  const deadline = () =>
    SenderTimedMessageExpiration.deadline({
      sentAt,
      seenAt,
      ttlSeconds,
      liveReceiptArrivalMillis,
      clock: () => now,
    })
  return { seen_at: seenAt, status, expires_at: expires_at ?? deadline() }
}
