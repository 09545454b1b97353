import type { MessageStatus } from '../messages/message_status'

/** The only kind of conversation so far. */
export type ChatType = 'privateMessage'

/**
 * A row of the chat list: what this device knows of the conversation between an account and one other user. Message ids
 * are those of the server; `MessagePosition` puts them in order.
 */
export interface Chat {
  readonly userAccountId: string
  readonly peerId: string
  readonly type: ChatType
  /** The local id of the message shown as preview; null if that message is not stored here, or if none is shown. */
  readonly typeLocalId: number | null
  /**
   * The id of the message shown as preview; null if the server has not confirmed that message yet, or if none is shown.
   */
  readonly lastMessageId: string | null
  /** The newest message of the conversation, shown or not. */
  readonly headMessageId: string | null
  /** How often the message shown as preview was edited. */
  readonly previewRevision: number
  /** Increased by every change of the stored chat. */
  readonly projectionVersion: number
  /** The newest message from the peer, except for timed ones, which disappear some time after they were seen. */
  readonly latestIncomingMessageId: string | null
  /** The server knows that the peer's messages up to this one have arrived on this device. */
  readonly deliveredThroughMessageId: string | null
  /** The peer's newest message still waits on the server, and not even its preview can be shown yet. */
  readonly hasPendingDelivery: boolean
  /** The stored messages do not reach the newest one, so history has to be fetched. */
  readonly historySyncNeeded: boolean
  /** The server is known to have a message that is missing here. Determined at each read, never stored. */
  readonly historyRecoveryNeeded: boolean
  /** The preview: the message as JSON, a `chatPreviewMarkers` text, or nothing. */
  readonly lastMessage: string
  readonly lastMessageStatus: MessageStatus
  readonly name: string
  /** When the message shown as preview was sent. A cleared chat keeps the time, and so its place on the list. */
  readonly lastMessageTime: number
  readonly unreadMessageCount: number
}

/** A chat that was read for a list. */
export interface ListedChat extends Chat {
  /** The number of the chat's row in the database, by which `ChatRepository.changedRows` refers to it. */
  readonly row: number
}

/** Stored as `lastMessage` if there is no text to show. No other preview begins with this control character. */
export const chatPreviewMarkers = {
  /** All messages were cleared, and nothing has come since. */
  historyCleared: '\u0001tavora:history-cleared-preview',
  /** The last message is a timed one. Its text must not be copied here, because the copy would not expire. */
  timed: '\u0001tavora:timed-preview',
  /** The server has not found the last message yet. */
  resolving: '\u0001tavora:resolving-preview',
} as const
