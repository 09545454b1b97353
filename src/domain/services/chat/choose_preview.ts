import { type Chat, chatPreviewMarkers } from '@/domain/entities/chat/chat'
import type { PrivateMessage } from '@/domain/entities/private_messages/private_message'
import { MessagePosition } from '@/domain/value_objects/message_position'
import type { ChatNews } from './chat_news'
import { encodeMessagePreview } from './message_preview'

export interface ChosenPreview {
  /** The news, with a preview that may be shown. */
  readonly next: Chat
  /**
   * - `told`: as the news say.
   * - `rebuilt`: from the stored message, which is further than the chat that shows it.
   * - `kept`: the news show a message that must not be shown, so the chat goes on showing what it shows.
   */
  readonly kind: 'told' | 'rebuilt' | 'kept'
  /** The stored message that is shown, once the server knows it. */
  readonly message: PrivateMessage | null
  /** The message that the news name, if it counts as received from the peer. */
  readonly incomingId: string | null
}

/** What the chat would show after the news; null when they have nothing to show. */
export function choosePreview(news: ChatNews): ChosenPreview | null {
  const { stored, proposed, recovery, facts } = news
  const told = { kind: 'told', message: null, incomingId: null } as const
  if (facts.isHidden) {
    if (!recovery || (!stored && recovery.ordinaryHead === undefined)) return null
    return { ...told, kind: 'kept', next: { ...proposed, ...previewOf(stored) } }
  }
  const next = keepClearance(news)
  if (proposed.typeLocalId === null) return { ...told, next }

  const { message } = facts
  const isReceived = message?.senderId === proposed.peerId && message.ttlSeconds === null
  const incomingId = isReceived ? message.messageId : null
  if (!message || !isSameId(message.messageId, next.lastMessageId ?? message.messageId)) {
    if (next.lastMessageId === null && !recovery) return null
    return { ...told, next: { ...next, typeLocalId: null }, incomingId }
  }
  if (!MessagePosition.keyOrNull(message.messageId)) return { ...told, next, incomingId }

  const known = {
    ...next,
    lastMessageId: message.messageId,
    headMessageId: next.headMessageId ?? message.messageId,
  }
  return isFurther(message, news)
    ? { kind: 'rebuilt', next: { ...known, ...showing(message) }, message, incomingId }
    : { kind: 'told', next: known, message, incomingId }
}

function previewOf(chat: Chat | null) {
  return {
    typeLocalId: chat?.typeLocalId ?? null,
    lastMessageId: chat?.lastMessageId ?? null,
    previewRevision: chat?.previewRevision ?? 0,
    lastMessage: chat?.lastMessage ?? '',
    lastMessageStatus: chat?.lastMessageStatus ?? 'sentSuccess',
    lastMessageTime: chat?.lastMessageTime ?? 0,
    historySyncNeeded: chat?.historySyncNeeded ?? false,
  }
}

function showing(message: PrivateMessage) {
  return {
    previewRevision: message.revision,
    lastMessage: encodeMessagePreview(message),
    lastMessageStatus: message.status,
    lastMessageTime: message.sentAt,
  }
}

/** The inbox tells of a cleared conversation that it is empty; the chat says more. */
function keepClearance({ stored, proposed, recovery }: ChatNews): Chat {
  const isEmpty = proposed.lastMessageId === null && proposed.typeLocalId === null
  if (!recovery || !isEmpty || stored?.lastMessage !== chatPreviewMarkers.historyCleared) return proposed
  const { lastMessage, lastMessageTime, lastMessageStatus } = stored
  return { ...proposed, lastMessage, lastMessageTime, lastMessageStatus, previewRevision: 0 }
}

/**
 * The inbox shows an own message that the chat still shows as being sent, but whose acknowledgement is stored: it
 * came while the chat was not there to hear of it.
 */
function isFurther(message: PrivateMessage, { stored, proposed, recovery, facts }: ChatNews): boolean {
  return (
    recovery?.reconcilePendingPreview === true &&
    stored !== null &&
    stored.typeLocalId === message.id &&
    (stored.lastMessageStatus === 'sending' || stored.lastMessageStatus === 'sentToServer') &&
    (stored.lastMessageId === null || stored.lastMessageId === message.messageId) &&
    proposed.lastMessageId === message.messageId &&
    proposed.lastMessage !== chatPreviewMarkers.resolving &&
    message.senderId === message.userAccountId &&
    (message.status === 'sentSuccess' || message.status === 'seen') &&
    message.revision >= Math.max(stored.previewRevision, proposed.previewRevision) &&
    (message.expiresAt === null || message.expiresAt > facts.now)
  )
}

/** Peers and older files write ids in either case. */
export function isSameId(a: string | null, b: string | null): boolean {
  return a?.toLowerCase() === b?.toLowerCase()
}
