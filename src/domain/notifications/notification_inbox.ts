import type { Observable } from 'rxjs'
import type { Result } from '@/core/errors/result'
import { anyText, type JsonRecord, orNull, record } from '@/core/json/json_reader'
import type { Page } from '@/core/json/page'
import { NotificationContent } from './notification_content'
import { PushNotification } from './push_notification'

/** System messages are for one account, announcements for everybody. */
export const inboxKinds = ['system', 'announcement'] as const
export type InboxKind = (typeof inboxKinds)[number]

/** A notification that the service keeps for the account. */
export interface InboxEntry {
  readonly id: string
  readonly kind: InboxKind
  /** The time as the service writes it; may be empty. */
  readonly sentAt: string
  /** Always true for announcements. */
  readonly isRead: boolean
  /** The whole notification, as the service has sent it. */
  readonly message: JsonRecord
}

/** Where the next page of a list begins. */
export interface InboxPlace {
  readonly cursor: string
  /** The time of the last entry before that page. */
  readonly sentAt: string
}

export type InboxPage = Page<InboxEntry, InboxPlace>

/** The notifications of the account in the current `AccountContext`: stored here, and updated from the service. */
export abstract class NotificationInbox {
  /** Emits all stored notifications of this kind, the newest first. */
  abstract watch(kind: InboxKind): Observable<InboxEntry[]>
  /** Emits the number of unread system messages. */
  abstract watchUnread(): Observable<number>
  /** Fetches a page from the service and stores it. Without `after`, this is the first page. */
  abstract fetch(kind: InboxKind, after?: InboxPlace | null): Promise<Result<InboxPage>>
  /** Marks a system message as read, on all devices of the account. */
  abstract markRead(id: string): Promise<Result<void>>
  /** Stores a system message that the service has just sent. */
  abstract receive(message: JsonRecord): Promise<void>
  /** Notes that a system message was read on another device of the account. */
  abstract receiveRead(id: string): Promise<void>
}

/** Returns the texts of a notification. */
export function contentOf({ kind, message }: InboxEntry): NotificationContent {
  const notification = orNull(record)(message.notification)
  const schemaV1 =
    kind === 'announcement' ? notification === null : orNull(anyText)(message.schemaVersion) !== '2'
  const eventType = orNull(anyText)(message.eventType) ?? undefined
  return NotificationContent.fromMap(notification ?? message, { eventType, schemaV1 })
}

/** Returns the id of the user who sent the notification; null if it came from the system. */
export function senderOf({ message }: InboxEntry): string | null {
  const sender = orNull(record)(message.sender)
  return PushNotification.normalizeSenderId(sender ? sender.id : message.senderId)
}
