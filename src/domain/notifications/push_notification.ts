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

/** These lead into one workspace. */
const workspaceBound: ReadonlySet<NotificationNavigationType> = new Set([
  'collaborationRequests',
  'athletes',
  'sportsHome',
  'trainingProgram',
])

/** They travel with a capital: "ChatMessageReceived". */
const byWireName = <Member extends string>(members: readonly Member[]): ReadonlyMap<string, Member> =>
  new Map(members.map((member) => [member.charAt(0).toUpperCase() + member.slice(1), member]))

const eventTypeOf = byWireName(eventTypes)
const categoryOf = byWireName(categories)
const navigationTypeOf = byWireName(navigationTypes)

const longestValue = 2000

const day = 86_400_000

/** Where the destination of a system message is described. */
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

/** A notification as every source brings it: a push message, the socket, the inbox. Its texts have been checked. */
export class PushNotification {
  private constructor(
    /** As it was accepted; goes through `parse` again wherever it comes back from a store or another context. */
    readonly data: Readonly<Record<string, string>>,
    readonly categoryType: NotificationCategory,
    readonly navigation: NotificationNavigationType,
  ) {}

  /** Null for what is no notification, or none any more. `now` in milliseconds. */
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

  /** One that was accepted in time. Whoever taps it later still finds its page. */
  static parseShown(payload: unknown): PushNotification | null {
    return PushNotification.parse(payload, 0)
  }

  /** Of a message that a peer has just sent, in the words of its push message. */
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

  /** Of a system message, as the socket and the inbox bring it. */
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

  /** The user who sent it; null where that was the system. */
  static normalizeSenderId(value: unknown): string | null {
    const sender = typeof value === 'string' ? value.trim() : ''
    return sender && sender.toLowerCase() !== 'system' ? sender : null
  }

  get id(): string {
    return this.data.notificationId ?? ''
  }

  /** The same whichever way the event comes. */
  get eventId(): string {
    return this.data.eventId ?? ''
  }

  get eventType(): string {
    return this.data.eventType ?? ''
  }

  /** Null for events that only services know by name. */
  get event(): NotificationEventType | null {
    return eventTypeOf.get(this.eventType) ?? null
  }

  /** The account it is for; empty where any may read it. */
  get accountId(): string {
    return this.data.recipientUserId ?? ''
  }

  /** Of a chat, its conversation's key. */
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

  /** Its destination belongs to one workspace. */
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
