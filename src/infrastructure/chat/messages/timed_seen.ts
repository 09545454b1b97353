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

// These functions return the changes to a message that was seen. A timed message always gets `seen_at` and `expires_at`
// together: if it was seen but had no expiry, it would stay for ever.

const status = messageStatusValues.seen

/** For a message of the peer that the user has seen. */
export function incomingSeen(message: PrivateMessageRow, seenAt: number): PrivateMessageChanges {
  const { ttl_seconds: ttl, expires_at } = message
  return {
    seen_at: seenAt,
    status,
    expires_at: expires_at ?? (ttl !== null && ttl > 0 ? receiverDeadline(seenAt, ttl) : null),
  }
}

/**
 * For a timed message of the user that the peer has seen. Returns null if it was marked as seen before, or if this is
 * impossible.
 */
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
  // A message that is new here gets no extra time for a late receipt, because the user has not seen it on this device.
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
