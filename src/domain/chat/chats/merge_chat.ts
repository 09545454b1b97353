import { MessagePosition } from '../messages/message_position'
import { conversationOf, type PrivateMessage } from '../messages/private_message'
import { type Chat, chatPreviewMarkers } from './chat'
import {
  type ChatPreview,
  emptyChat,
  hidesText,
  noPreview,
  previewOfChat,
  previewOfMessage,
  showsNothing,
} from './chat_preview'
import type { RecoveredChat } from './chat_repository'

/** Everything from which the chat of a conversation is put together. */
export interface ChatSources {
  readonly stored: Chat | null
  /** The chat according to the server's inbox, if that has just been asked. */
  readonly inbox: RecoveredChat | null
  /** The newest of the stored messages that may be shown. */
  readonly latest: PrivateMessage | null
  /** The messages mentioned in `stored` and `inbox` that were deleted or cleared, or have expired. */
  readonly goneIds: ReadonlySet<string>
  readonly facts: ConversationFacts
}

/** What is stored about the conversation beside its chat. */
export interface ConversationFacts {
  readonly unreadMessageCount: number
  /** The newest stored message of each side that is not timed. */
  readonly latestIncomingId: string | null
  readonly latestOutgoingId: string | null
  /** The server knows that the peer's messages up to this one have arrived on this device. */
  readonly deliveredThroughId: string | null
  /** The newest message that is not timed; null if there is none, undefined if nothing is known of it. */
  readonly ordinaryHead: string | null | undefined
  /** Whether the stored history reaches up to the message. */
  readonly coversHistory: (messageId: string) => boolean
}

export interface ChatMerge {
  /** The chat to store: the same object as the stored one when nothing changes. */
  readonly chat: Chat | null
  /** The new value for `ConversationFacts.ordinaryHead`; undefined if the stored one stays. */
  readonly ordinaryHead?: string | null
  /** A message that the server is known to have. If it is not stored here, it is missing. */
  readonly confirmedHead: string | null
}

/**
 * Merges everything that is known into one chat. Its preview is the newest message that may be shown: a stored one, or
 * one that only the inbox knows. The inbox was asked some time ago, so its answer can be older than the stored chat.
 * The ids of the newest and of the delivered messages only move forward.
 */
export function mergeChat(sources: ChatSources): ChatMerge {
  const { stored, latest, facts } = sources
  if (sources.inbox) checkPositions(sources.inbox.chat)
  const inbox = sources.inbox && isNews(sources.inbox, stored) ? sources.inbox : null
  const base = stored ?? newChat({ ...sources, inbox })
  if (!base) return { chat: null, confirmedHead: null }

  const ordinaryHead = newestOrdinary({ ...sources, inbox })
  const isTold = ordinaryHead !== null || inbox?.ordinaryHead === null
  const preview = choosePreview({ ...sources, inbox })
  const next: Chat = {
    ...base,
    ...preview,
    ...moveFrontier(sources, preview),
    headMessageId: newest(base.headMessageId, headOf(sources.inbox), latest?.messageId),
    historySyncNeeded:
      (inbox?.chat ?? base).historySyncNeeded ||
      (ordinaryHead !== null && !facts.coversHistory(ordinaryHead)),
    // Determined at each read, and never stored.
    historyRecoveryNeeded: false,
    unreadMessageCount: facts.unreadMessageCount,
  }
  return {
    chat: stored && isSame(stored, next) ? stored : { ...next, projectionVersion: versionOf(stored) + 1 },
    ordinaryHead: isTold && ordinaryHead !== facts.ordinaryHead ? ordinaryHead : undefined,
    confirmedHead: inbox && ordinaryHeadOf(inbox),
  }
}

/** Throws if `MessagePosition` cannot order an id. Once stored, such an id would make every later comparison fail. */
function checkPositions(chat: Chat): void {
  const { lastMessageId, headMessageId, latestIncomingMessageId, deliveredThroughMessageId } = chat
  for (const id of [lastMessageId, headMessageId, latestIncomingMessageId, deliveredThroughMessageId]) {
    if (id !== null) MessagePosition.key(id)
  }
}

/** Whether the inbox knows a newer message than the chat, or the chat has not changed since the inbox was asked. */
function isNews(inbox: RecoveredChat, stored: Chat | null): boolean {
  const head = headOf(inbox)
  // An old answer must not bring back a chat that was deleted meanwhile.
  if (!stored) return isUpToDate(inbox, stored)
  if (newest(stored.headMessageId, head) !== stored.headMessageId) return true
  return isUpToDate(inbox, stored) && (inbox.expectedVersion !== undefined || head === stored.headMessageId)
}

function isUpToDate({ expectedVersion }: RecoveredChat, stored: Chat | null): boolean {
  return expectedVersion === undefined || expectedVersion === versionOf(stored)
}

function newChat({ inbox, latest, goneIds }: ChatSources): Chat | null {
  if (inbox && !isGone(inbox.chat, goneIds)) return inbox.chat
  if (!latest) return null
  const { accountId, peerId } = conversationOf(latest)
  return emptyChat(accountId, peerId)
}

function choosePreview({ stored, inbox, latest, goneIds }: ChatSources): ChatPreview {
  const told = toldPreview(stored, inbox, goneIds)
  if (!told) {
    if (latest) return previewOfMessage(latest)
    // An empty chat keeps its place on the list, and the reason why it is empty.
    const empty = [stored, inbox?.chat].find((chat) => chat && showsNothing(chat))
    return empty ? previewOfChat(empty) : noPreview
  }
  if (!latest) return told
  const place = { messageId: told.lastMessageId, sentAt: told.lastMessageTime }
  const order = MessagePosition.compareHeads(latest, place)
  if (order !== 0) return order > 0 ? previewOfMessage(latest) : told
  // The stored message has more details than the inbox, unless its latest edit has not arrived yet.
  const isEdited = told.previewRevision > latest.revision
  return isEdited ? { ...told, lastMessageStatus: latest.status } : previewOfMessage(latest)
}

/** Returns the preview that the inbox knows, or has told earlier; null if there is none. */
function toldPreview(
  stored: Chat | null,
  inbox: RecoveredChat | null,
  goneIds: ReadonlySet<string>,
): ChatPreview | null {
  const isShown = stored?.typeLocalId === null && !showsNothing(stored) && !isGone(stored, goneIds)
  const shown = isShown ? previewOfChat(stored) : null
  if (!inbox || isGone(inbox.chat, goneIds)) return shown
  if (showsNothing(inbox.chat)) return null
  const isEarlierEdit =
    shown?.lastMessageId === inbox.chat.lastMessageId && shown.previewRevision > inbox.chat.previewRevision
  return isEarlierEdit ? shown : { ...previewOfChat(inbox.chat), typeLocalId: null }
}

function isGone({ lastMessageId }: Chat, goneIds: ReadonlySet<string>): boolean {
  return lastMessageId !== null && goneIds.has(lastMessageId)
}

/** Returns which messages from the peer have arrived, and whether the newest one is still awaited. */
function moveFrontier({ stored, inbox, facts, goneIds }: ChatSources, preview: ChatPreview) {
  const told = inbox?.chat
  const incoming = [stored?.latestIncomingMessageId, told?.latestIncomingMessageId, facts.latestIncomingId]
  const latest = newest(...incoming)
  // A message that was deleted before it arrived will never come.
  const awaited = newest(...incoming.filter((id) => !goneIds.has(id ?? '')))
  const delivered = newest(
    stored?.deliveredThroughMessageId,
    told?.deliveredThroughMessageId,
    facts.deliveredThroughId,
  )
  const isSettled =
    inbox !== null &&
    isUpToDate(inbox, stored) &&
    !inbox.chat.hasPendingDelivery &&
    newest(headOf(inbox), latest) === headOf(inbox)
  // A message whose preview is on the list is not awaited, even if earlier messages are still on their way.
  const shown = preview.lastMessage === chatPreviewMarkers.resolving ? null : preview.lastMessageId
  const here = newest(delivered, facts.latestIncomingId, shown)
  const isHere = awaited === null || newest(here, awaited) === here
  return {
    latestIncomingMessageId: latest,
    deliveredThroughMessageId: delivered,
    hasPendingDelivery: !isSettled && !isHere,
  }
}

/** Returns the newest message that is not timed: history has to be fetched up to there. */
function newestOrdinary({ stored, inbox, facts }: ChatSources): string | null {
  // The server has no message left that is not timed.
  if (inbox?.ordinaryHead === null && isUpToDate(inbox, stored)) return null
  return newest(
    facts.ordinaryHead,
    inbox ? ordinaryHeadOf(inbox) : newest(facts.latestIncomingId, facts.latestOutgoingId),
  )
}

function ordinaryHeadOf({ ordinaryHead, chat }: RecoveredChat): string | null {
  if (ordinaryHead !== undefined) return ordinaryHead
  return hidesText(chat.lastMessage) ? null : chat.lastMessageId
}

function headOf(inbox: RecoveredChat | null): string | null {
  return newest(inbox?.chat.headMessageId, inbox?.chat.lastMessageId)
}

function newest(...messageIds: (string | null | undefined)[]): string | null {
  return messageIds.reduce<string | null>((a, b) => MessagePosition.later(a, b ?? null), null)
}

function versionOf(chat: Chat | null): number {
  return chat?.projectionVersion ?? 0
}

function isSame(a: Chat, b: Chat): boolean {
  return (Object.keys(a) as (keyof Chat)[]).every((key) => a[key] === b[key])
}
