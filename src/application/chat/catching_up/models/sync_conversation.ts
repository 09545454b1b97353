import { anyText, integer, isTrue, type JsonReader, object, text } from '@/core/json/json_reader'

/** The chat service's summary of a conversation. "Last message" means the one that the preview shows. */
export interface SyncConversationHydrate {
  /** The peer's id. */
  readonly withId: string
  /** 1 for a private conversation. */
  readonly conversationType: number
  /** The payload as JSON. */
  readonly lastMessage: string
  readonly lastMessageDateTime: number
  readonly lastMessageId: string | null
  readonly lastMessageDeleted: boolean
  readonly senderUserId: string | null
  /** The name or the number of a `MessageType`. */
  readonly type: string | null
  readonly workspaceId: string | null
  readonly revision: number
  /** The last message is a timed one. */
  readonly hasTimed: boolean
  /** The service has not found the last message yet, and has to be asked to search on. */
  readonly previewIncomplete: boolean
  /** Where the service continues that search, and in which snapshot. */
  readonly previewCursor: string | null
  readonly previewSnapshot: string | null
  /** The newest message that the service holds. */
  readonly storedHeadId: string | null
  /** The newest message that is not timed; undefined if the service has not sent this member. */
  readonly ordinaryHistoryHead: string | null | undefined
  readonly lastIncomingMessageId: string | null
  readonly deliveredThroughMessageId: string | null
  readonly hasPendingDelivery: boolean
}

export const readConversationHydrate: JsonReader<SyncConversationHydrate> = object((field, json) => ({
  withId: field('withId', text),
  conversationType: field('conversationType', integer),
  lastMessage: field('lastMessage', text, ''),
  lastMessageDateTime: field('lastMessageDateTime', integer, 0),
  lastMessageId: field('lastMessageId', text, null),
  lastMessageDeleted: field('lastMessageDeleted', isTrue),
  senderUserId: field('senderUserId', text, null),
  type: field('type', anyText, null),
  workspaceId: field('workspaceId', text, null),
  revision: field('revision', integer, 0),
  hasTimed: field('hasTimed', isTrue),
  previewIncomplete: field('previewIncomplete', isTrue),
  previewCursor: field('previewCursor', text, null),
  previewSnapshot: field('previewSnapshot', text, null),
  storedHeadId: field('storedHeadId', text, null),
  ordinaryHistoryHead: 'ordinaryHistoryHead' in json ? field('ordinaryHistoryHead', text, null) : undefined,
  lastIncomingMessageId: field('lastIncomingMessageId', text, null),
  deliveredThroughMessageId: field('deliveredThroughMessageId', text, null),
  hasPendingDelivery: field('hasPendingDelivery', isTrue),
}))
