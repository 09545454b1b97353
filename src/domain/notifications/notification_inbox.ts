import type { Observable } from 'rxjs'
import type { Result } from '@/core/errors/result'
import { anyText, type JsonRecord, orNull, record } from '@/core/json/json_reader'
import type { Page } from '@/core/json/page'
import { NotificationContent } from './notification_content'
import { PushNotification } from './push_notification'

/** Messages to the account alone, and announcements to everybody. */
export const inboxKinds = ['system', 'announcement'] as const
export type InboxKind = (typeof inboxKinds)[number]

/** A notification that the service keeps for the account. */
export interface InboxEntry {
  readonly id: string
  readonly kind: InboxKind
  /** As the service writes it; the newest stands first. */
  readonly sentAt: string
  /** Nobody counts who has read an announcement. */
  readonly isRead: boolean
  /** As it came. */
  readonly message: JsonRecord
}

/** How far a list has been read. */
export interface InboxPlace {
  readonly cursor: string
  /** Of the last entry before it. */
  readonly sentAt: string
}

export type InboxPage = Page<InboxEntry, InboxPlace>

/** The notifications of the running account. They are stored here; the service brings them up to date. */
export abstract class NotificationInbox {
  /** All that is known, newest first. */
  abstract watch(kind: InboxKind): Observable<InboxEntry[]>
  /** How many system messages wait to be read. */
  abstract watchUnread(): Observable<number>
  /** Brings one page from the service; the first one without a place. */
  abstract fetch(kind: InboxKind, after?: InboxPlace | null): Promise<Result<InboxPage>>
  /** On all devices of the account. */
  abstract markRead(id: string): Promise<Result<void>>
  /** A system message that the service has just sent. */
  abstract receive(message: JsonRecord): Promise<void>
  /** Another device of the account has read it. */
  abstract receiveRead(id: string): Promise<void>
}

/** What the entry says. */
export function contentOf({ kind, message }: InboxEntry): NotificationContent {
  const notification = orNull(record)(message.notification)
  const schemaV1 =
    kind === 'announcement' ? notification === null : orNull(anyText)(message.schemaVersion) !== '2'
  const eventType = orNull(anyText)(message.eventType) ?? undefined
  return NotificationContent.fromMap(notification ?? message, { eventType, schemaV1 })
}

/** The user who sent it; null where that was the system. */
export function senderOf({ message }: InboxEntry): string | null {
  const sender = orNull(record)(message.sender)
  return PushNotification.normalizeSenderId(sender ? sender.id : message.senderId)
}
