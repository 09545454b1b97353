import { type Chat, chatPreviewMarkers } from '@/domain/entities/chat/chat'
import { type MessageStatus, messageStatusValues } from '@/domain/entities/private_messages/message_status'
import { MessagePosition } from '@/domain/value_objects/message_position'
import { comparePlaces, placeOfPreview } from './chat_message_projection'
import type { ChatNews, Recovery } from './chat_news'
import { type ChosenPreview, choosePreview } from './choose_preview'

const { compare, compareHeads, later } = MessagePosition

export interface ChatMerge {
  /** The chat to store: the same object as the stored one when nothing changes. */
  readonly chat: Chat | null
  /** The newest message that is not timed, when it is to be remembered anew. */
  readonly ordinaryHead?: string | null
  /** The server is known to have this message, so it is missing if it is not stored. */
  readonly confirmedHead: string | null
}

/**
 * What becomes of a chat when there is news of its conversation. News come late, twice and in any order, and still:
 * - the preview never goes back to an earlier message, nor a message to an earlier edit or status;
 * - a message that was deleted or cleared on this device, or has expired, is never shown;
 * - what is known of newest and of delivered messages only moves forward.
 */
export function mergeChat(news: ChatNews): ChatMerge {
  const { stored, proposed, recovery, facts } = news
  checkPositions(proposed)
  const preview = choosePreview(news)
  if (!preview) return { chat: stored, confirmedHead: null }

  const { next } = preview
  const frontier = moveFrontier(news, preview)
  const head = later(next.headMessageId, next.lastMessageId)
  const shownHead = isOrdinary(preview) ? next.lastMessageId : null
  const toldHead = recovery?.ordinaryHead === undefined ? shownHead : recovery.ordinaryHead

  if (stored && !isAccepted(news, stored, preview, head)) {
    const isConfirmed =
      isUpToDate(stored, recovery) &&
      head === stored.headMessageId &&
      toldHead === stored.lastMessageId &&
      next.previewRevision === stored.previewRevision
    return {
      chat: change(stored, {
        ...frontier,
        headMessageId: later(head, stored.headMessageId),
        unreadMessageCount: facts.unreadMessageCount,
      }),
      confirmedHead: recovery && isConfirmed ? toldHead : null,
    }
  }

  const isNoneLeft = recovery?.ordinaryHead === null && isUpToDate(stored, recovery)
  const ordinaryHead = isNoneLeft ? null : later(knownOrdinaryHead(news), toldHead)
  const isHeadNew = (isNoneLeft || toldHead !== null) && ordinaryHead !== facts.ordinaryHead
  const merged = {
    ...next,
    ...frontier,
    // Found out on each reading, and never stored.
    historyRecoveryNeeded: false,
    unreadMessageCount: facts.unreadMessageCount,
    headMessageId: later(head, stored?.headMessageId ?? null),
    historySyncNeeded:
      next.historySyncNeeded || (ordinaryHead !== null && !facts.coversHistory(ordinaryHead)),
  }
  return {
    chat: stored
      ? change(stored, { ...merged, ...whatStays(stored, preview, recovery !== null) })
      : { ...merged, projectionVersion: 1 },
    ordinaryHead: isHeadNew ? ordinaryHead : undefined,
    confirmedHead: recovery && toldHead,
  }
}

/** An id that cannot be put in order would make every later comparison fail. */
function checkPositions(chat: Chat): void {
  const { lastMessageId, headMessageId, latestIncomingMessageId, deliveredThroughMessageId } = chat
  for (const id of [lastMessageId, headMessageId, latestIncomingMessageId, deliveredThroughMessageId]) {
    if (id !== null) MessagePosition.key(id)
  }
}

function change(stored: Chat, changes: Partial<Chat>): Chat {
  const { projectionVersion } = stored
  const next = { ...stored, ...changes, projectionVersion }
  const keys = Object.keys(next) as (keyof Chat)[]
  return keys.every((key) => next[key] === stored[key])
    ? stored
    : { ...next, projectionVersion: projectionVersion + 1 }
}

/** Which messages from the peer have arrived, and whether the server still has to hear of some. */
function moveFrontier({ stored, proposed, recovery, facts }: ChatNews, { incomingId }: ChosenPreview) {
  const latest = later(
    later(stored?.latestIncomingMessageId ?? null, proposed.latestIncomingMessageId),
    incomingId,
  )
  const delivered = later(
    later(stored?.deliveredThroughMessageId ?? null, proposed.deliveredThroughMessageId),
    facts.deliveredThroughMessageId,
  )
  const isSettled =
    recovery !== null &&
    !proposed.hasPendingDelivery &&
    latest === proposed.latestIncomingMessageId &&
    isUpToDate(stored, recovery)
  return {
    latestIncomingMessageId: latest,
    deliveredThroughMessageId: delivered,
    hasPendingDelivery:
      !isSettled &&
      latest !== null &&
      !facts.isCleared(latest) &&
      (delivered === null || compare(latest, delivered) > 0),
  }
}

/** Whether the news were found out on the chat as it still is. Those that do not say count as such. */
function isUpToDate(stored: Chat | null, recovery: Recovery | null): boolean {
  const expected = recovery?.expectedVersion
  return expected === undefined || expected === (stored?.projectionVersion ?? 0)
}

/** Whether the chat takes over the preview of the news. */
function isAccepted(
  { proposed, recovery }: ChatNews,
  stored: Chat,
  { next, kind, message }: ChosenPreview,
  head: string | null,
): boolean {
  if (kind === 'kept') return true
  if (stored.lastMessageId === null && stored.typeLocalId !== null) {
    // A draft has its place by this device's clock, here as among the messages, until the server gives it another one.
    return (
      next.typeLocalId === stored.typeLocalId ||
      comparePlaces(placeOfPreview(next), placeOfPreview(stored)) > 0
    )
  }
  const order = compareHeads(
    { messageId: head, sentAt: next.lastMessageTime },
    { messageId: stored.headMessageId, sentAt: stored.lastMessageTime },
  )
  const shown = stored.lastMessageId
  const isEarlier = shown !== null && (next.lastMessageId === null || compare(next.lastMessageId, shown) < 0)
  if (order <= 0 && isEarlier && !isUpToDate(stored, recovery)) return false
  if (kind === 'rebuilt') return true
  if (order < 0) return false

  // Late news of an own message that was still being sent.
  const isUnsent =
    messageStatusValues[proposed.lastMessageStatus] < messageStatusValues.sentSuccess ||
    (proposed.lastMessageStatus === 'failed' && proposed.lastMessageId === null)
  const isSameMessage = message !== null && message.messageId === shown && message.id === stored.typeLocalId
  if (isSameMessage && isConfirmed(stored.lastMessageStatus) && isUnsent) return false

  if (order > 0) return true
  if (next.lastMessageId === shown) {
    const isEdited = next.previewRevision > stored.previewRevision
    return isEdited || (!recovery && next.previewRevision === stored.previewRevision)
  }
  return recovery !== null || next.lastMessageId === null || !isEarlier
}

/** What the chat knows better than the news whose preview it takes over. */
function whatStays(stored: Chat, { next, kind }: ChosenPreview, isRecovery: boolean): Partial<Chat> {
  const { name, typeLocalId, lastMessageStatus } = stored
  const isSameMessage = next.lastMessageId === stored.lastMessageId
  const isKnown =
    isRecovery &&
    kind !== 'rebuilt' &&
    isSameMessage &&
    typeLocalId !== null &&
    stored.previewRevision >= next.previewRevision
  const isFurther =
    isSameMessage &&
    next.lastMessageId !== null &&
    isConfirmed(lastMessageStatus) &&
    messageStatusValues[next.lastMessageStatus] < messageStatusValues[lastMessageStatus]
  return {
    ...(isRecovery && { name }),
    ...(isKnown && { typeLocalId, lastMessageStatus }),
    ...(isFurther && { lastMessageStatus }),
  }
}

/** Timed messages come and go by themselves, so history is not fetched for them. */
function isOrdinary({ next, kind, message }: ChosenPreview): boolean {
  return kind !== 'kept' && !isWithoutText(next) && (message === null || message.ttlSeconds === null)
}

function knownOrdinaryHead({ stored, facts }: ChatNews): string | null {
  if (facts.ordinaryHead !== undefined) return facts.ordinaryHead
  return stored && !isWithoutText(stored) ? stored.lastMessageId : null
}

function isWithoutText({ lastMessage }: Chat): boolean {
  return lastMessage === chatPreviewMarkers.timed || lastMessage === chatPreviewMarkers.resolving
}

function isConfirmed(status: MessageStatus): boolean {
  return status === 'sentSuccess' || status === 'seen'
}
