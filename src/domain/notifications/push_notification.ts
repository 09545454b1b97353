import { isUuid } from '@/core/json/is_uuid'
import { anyText, type JsonRecord, orNull, parseJson, record, text } from '@/core/json/json_reader'
import { type Conversation, conversationKeyOf } from '@/domain/chat/chats/conversation'
import type { WorkspaceRequestDirection } from '@/domain/sports_profile/relationship_request'
import type { WorkspaceRoleType } from '@/domain/workspace/user_workspace'
import { NotificationContent } from './notification_content'

const eventTypes = [
  'chatMessageReceived',
  'collaborationRequested',
  'collaborationApproved',
  'collaborationRejected',
  'programAssigned',
  'systemMessageReceived',
  'administrativeMessage',
  'appUpdateAvailable',
  'generalAnnouncement',
] as const

const categories = ['chat', 'businessEvent', 'systemMessage', 'broadcast'] as const

const navigationTypes = [
  'chatConversation',
  'collaborationRequests',
  'athletes',
  'sportsHome',
  'systemMessages',
  'trainingProgram',
  'announcements',
  'appUpdate',
] as const

export type NotificationEventType = (typeof eventTypes)[number]
export type NotificationCategory = (typeof categories)[number]
export type NotificationNavigationType = (typeof navigationTypes)[number]

/** The destinations that are pages within one workspace. */
const workspaceBound: ReadonlySet<NotificationNavigationType> = new Set([
  'collaborationRequests',
  'athletes',
  'sportsHome',
  'trainingProgram',
])

/** Services write these names with a capital letter: "ChatMessageReceived". */
const byWireName = <Member extends string>(members: readonly Member[]): ReadonlyMap<string, Member> =>
  new Map(members.map((member) => [member.charAt(0).toUpperCase() + member.slice(1), member]))

const eventTypeOf = byWireName(eventTypes)
const categoryOf = byWireName(categories)
const navigationTypeOf = byWireName(navigationTypes)

const longestValue = 2000

const day = 86_400_000

/** The fields of a system message's metadata that describe its destination. */
const destinationDetails = [
  'categoryId',
  'workspaceId',
  'systemMessageId',
  'workspaceRole',
  'counterpartUserId',
  'requestDirection',
] as const

const textsOnly = (values: JsonRecord): values is Readonly<Record<string, string>> =>
  Object.values(values).every((value) => typeof value === 'string')

/** A notification from any source: a push message, the live connection or the inbox. Its data has been validated. */
export class PushNotification {
  private constructor(
    /** The validated data. If it was stored or comes from another context, it has to go through `parse` again. */
    readonly data: Readonly<Record<string, string>>,
    readonly categoryType: NotificationCategory,
    readonly navigation: NotificationNavigationType,
  ) {}

  /** Returns null if the payload is not a valid notification, or if it has expired. `now` is in milliseconds. */
  static parse(payload: unknown, now: number): PushNotification | null {
    const given = orNull(record)(payload)
    if (!given) return null
    const data: JsonRecord = given.senderId === null ? { ...given, senderId: '' } : { ...given }
    if (!textsOnly(data)) return null
    const category = categoryOf.get(data.category ?? '')
    const navigation = navigationTypeOf.get(data.navigationType ?? '')
    const isSound =
      (data.schemaVersion === '1' || data.schemaVersion === '2') &&
      data.notificationId &&
      data.eventId &&
      data.eventType &&
      Object.values(data).every(({ length }) => length <= longestValue) &&
      (category === 'broadcast' || data.recipientUserId) &&
      /^\d+$/.test(data.expiresAt ?? '') &&
      now < Number(data.expiresAt)
    if (!isSound || !category || !navigation) return null

    const hasFreeTarget = navigation === 'chatConversation' || navigation === 'appUpdate'
    if (data.targetId && !hasFreeTarget && !isUuid(data.targetId)) return null
    const isChat =
      data.eventType === 'ChatMessageReceived' && navigation === 'chatConversation' && data.senderId
    if (category === 'chat' && !isChat) return null
    return new PushNotification(Object.freeze(data), category, navigation)
  }

  /** Reads a notification that was accepted before, even if it has expired since: a tap on it still opens its page. */
  static parseShown(payload: unknown): PushNotification | null {
    return PushNotification.parse(payload, 0)
  }

  /** Creates the notification of a message that a peer has just sent, with the same `eventId` as its push message. */
  static fromChat(conversation: Conversation, messageId: string, now: number): PushNotification | null {
    return PushNotification.parse(
      {
        schemaVersion: '1',
        notificationId: messageId,
        eventId: messageId,
        category: 'Chat',
        eventType: 'ChatMessageReceived',
        recipientUserId: conversation.accountId,
        navigationType: 'ChatConversation',
        targetId: conversationKeyOf(conversation),
        senderId: conversation.peerId,
        expiresAt: String(now + day),
      },
      now,
    )
  }

  /** Creates the notification of a system message that comes from the live connection or the inbox. */
  static fromSystemMessage(message: JsonRecord, accountId: string, now: number): PushNotification | null {
    const part = (name: string) => orNull(record)(message[name]) ?? {}
    const asText = (...values: unknown[]) =>
      values.map((value) => orNull(anyText)(value)).find((value) => value !== null) ?? null
    const [notification, navigation, metadata] = ['notification', 'navigation', 'metadata'].map(part)
    const jsonOf = (value: unknown) => (orNull(record)(value) ? JSON.stringify(value) : null)

    const data = {
      schemaVersion: asText(message.schemaVersion, '1'),
      notificationId: asText(message.eventId, ''),
      eventId: asText(message.eventId, ''),
      category: 'SystemMessage',
      eventType: asText(message.eventType, 'SystemMessageReceived'),
      recipientUserId: accountId,
      title: asText(notification?.title, ''),
      body: asText(notification?.body, ''),
      contentMode: orNull(text)(message.contentMode) ?? orNull(text)(notification?.contentMode),
      arguments: jsonOf(notification?.arguments),
      translations: jsonOf(notification?.translations),
      defaultLanguage: orNull(text)(notification?.defaultLanguage),
      navigationType: asText(navigation?.type, 'SystemMessages'),
      targetId: asText(navigation?.targetId, ''),
      senderId: asText(part('sender').id, message.senderId, ''),
      expiresAt: String(now + day),
      ...Object.fromEntries(destinationDetails.map((name) => [name, asText(metadata?.[name])])),
    }
    return PushNotification.parse(
      Object.fromEntries(Object.entries(data).filter(([, value]) => value !== null)),
      now,
    )
  }

  /** Returns the id of the user who sent the notification; null if it came from the system. */
  static normalizeSenderId(value: unknown): string | null {
    const sender = typeof value === 'string' ? value.trim() : ''
    return sender && sender.toLowerCase() !== 'system' ? sender : null
  }

  get id(): string {
    return this.data.notificationId ?? ''
  }

  /** The same for the push message and the live connection. */
  get eventId(): string {
    return this.data.eventId ?? ''
  }

  get eventType(): string {
    return this.data.eventType ?? ''
  }

  /** Null for an event type that this application does not know. */
  get event(): NotificationEventType | null {
    return eventTypeOf.get(this.eventType) ?? null
  }

  /** The account that the notification is for; empty if it is for everybody. */
  get accountId(): string {
    return this.data.recipientUserId ?? ''
  }

  /** For a chat, the key of the conversation. */
  get targetId(): string {
    return this.data.targetId ?? ''
  }

  get userSenderId(): string | null {
    return PushNotification.normalizeSenderId(this.data.senderId)
  }

  get categoryId(): string | null {
    return this.data.categoryId || null
  }

  get counterpartUserId(): string | null {
    return this.data.counterpartUserId || null
  }

  get workspaceRole(): WorkspaceRoleType | null {
    const { workspaceRole: role } = this.data
    return role === 'member' || role === 'mentor' ? role : null
  }

  get requestDirection(): WorkspaceRequestDirection | null {
    const { requestDirection: direction } = this.data
    return direction === 'incoming' || direction === 'outgoing' ? direction : null
  }

  /** Whether the notification opens a page within one workspace. */
  get isWorkspaceBound(): boolean {
    return workspaceBound.has(this.navigation)
  }

  get content(): NotificationContent {
    if (this.categoryType === 'chat') return NotificationContent.chat
    const decoded = orNull((json) => parseJson(text(json), record))
    return NotificationContent.fromMap(
      {
        ...this.data,
        translations: decoded(this.data.translations),
        arguments: decoded(this.data.arguments),
      },
      { eventType: this.eventType, schemaV1: this.data.schemaVersion === '1' },
    )
  }
}
