import { messageStatusValues } from '@/domain/chat/messages/message_status'
import { messageTypeValues } from '@/domain/chat/messages/message_type'
import { isPossibleTime } from '@/domain/chat/messages/timed_message_expiration'
import { mergeTimedText } from '@/domain/chat/messages/timed_text_edit'
import type {
  NewPrivateMessage,
  PrivateMessageChanges,
  PrivateMessageRow,
} from '@/infrastructure/database/tables/private_messages'
import { incomingSeen, outgoingSeen } from './timed_seen'

/** When and how a copy of a message has come. */
export interface CopyArrival {
  readonly now: number
  /** Whether the copy came with a page of the history, and not as a newly delivered message. */
  readonly fromHistory: boolean
}

/**
 * Returns the changes to a stored message when another copy of it arrives: a later text, and missing receipts. Copies
 * can arrive repeatedly and in any order, so an older one never undoes anything.
 */
export function mergeReceived(
  stored: PrivateMessageRow,
  received: NewPrivateMessage,
  arrival: CopyArrival,
): PrivateMessageChanges {
  return { ...laterText(stored, received, arrival.now), ...newReceipts(stored, received, arrival) }
}

function laterText(
  stored: PrivateMessageRow,
  received: NewPrivateMessage,
  now: number,
): PrivateMessageChanges {
  const revision = received.revision ?? 0
  if (revision <= stored.revision || !Number.isSafeInteger(revision)) return {}
  const isTimed = (stored.ttl_seconds ?? 0) > 0
  const value = isTimed ? laterTimedText(stored, received, now) : received.value
  return value === null ? {} : { revision, value, edited_at: received.edited_at }
}

/** Returns null unless the message is a text that has not expired, and the edit keeps its lifetime and key versions. */
function laterTimedText(stored: PrivateMessageRow, received: NewPrivateMessage, now: number): string | null {
  const { text } = messageTypeValues
  const isOver = stored.expires_at !== null && now >= stored.expires_at
  const isSame = received.type === stored.type && received.ttl_seconds === stored.ttl_seconds
  if (stored.type !== text || isOver || !isSame) return null
  return mergeTimedText(stored.value, stored.ttl_seconds, received.value)
}

function newReceipts(
  stored: PrivateMessageRow,
  { seen_at: seenAt }: NewPrivateMessage,
  { now, fromHistory }: CopyArrival,
): PrivateMessageChanges {
  if (!isPossibleTime(seenAt)) return {}
  if (stored.ttl_seconds === null) {
    // For a message that is not timed, the time in the server's history replaces the stored one.
    const isNews = stored.seen_at === null || (fromHistory && stored.seen_at !== seenAt)
    return isNews ? { seen_at: seenAt, status: messageStatusValues.seen } : {}
  }
  if (stored.sender_id === stored.user_account_id) return outgoingSeen(stored, seenAt, { now }) ?? {}
  if (stored.seen_at !== null && stored.delivered_at !== null) return {}
  return {
    ...incomingSeen(stored, stored.seen_at ?? seenAt),
    delivered_at: stored.delivered_at ?? seenAt,
  }
}
