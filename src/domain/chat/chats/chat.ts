import type { MessageStatus } from '../messages/message_status'

/** The only kind of conversation so far. */
export type ChatType = 'privateMessage'

/**
 * What this device knows of the conversation between an account and one other user: a row of the chat list. Message
 * ids are those of the server; their order is that of `MessagePosition`.
 */
export interface Chat {
  readonly userAccountId: string
  readonly peerId: string
  readonly type: ChatType
  /** The local id of the message shown as preview. */
  readonly typeLocalId: number | null
  /** The id of the message shown as preview; null while only this device knows the message. */
  readonly lastMessageId: string | null
  /** The newest message of the conversation, shown or not. */
  readonly headMessageId: string | null
  /** How often the message shown as preview was edited. */
  readonly previewRevision: number
  /** Raised by every change of the stored chat. */
  readonly projectionVersion: number
  /** The newest message from the peer that is not timed. */
  readonly latestIncomingMessageId: string | null
  /** The server knows that all messages from the peer up to this one have arrived. */
  readonly deliveredThroughMessageId: string | null
  /** The peer's newest message waits at the server, and nothing of it can be read here yet. */
  readonly hasPendingDelivery: boolean
  /** The stored messages do not reach up to the newest one. */
  readonly historySyncNeeded: boolean
  /** The server is known to hold a message that is missing here. Found out on each reading. */
  readonly historyRecoveryNeeded: boolean
  /** The preview: the message as JSON, a `chatPreviewMarkers` text, or nothing. */
  readonly lastMessage: string
  readonly lastMessageStatus: MessageStatus
  readonly name: string
  /** When the message shown as preview was sent. */
  readonly lastMessageTime: number
  readonly unreadMessageCount: number
}

/** A chat as lists read it. */
export interface ListedChat extends Chat {
  /** The place on this device by which `ChatRepository.changedRows` names it. */
  readonly row: number
}

/** What stands in place of a preview that has no text to show. No other preview begins with this character. */
export const chatPreviewMarkers = {
  /** Everything was cleared on this device, and nothing has come since. */
  historyCleared: '\u0001tavora:history-cleared-preview',
  /** A timed message: its content never leaves the message itself. */
  timed: '\u0001tavora:timed-preview',
  /** The server could not tell the preview yet. */
  resolving: '\u0001tavora:resolving-preview',
} as const
