import { FormatException } from '@/core/exceptions/format_exception'
import { filledText, type JsonReader, object, orNull, text } from '@/core/json/json_reader'
import type { InboxEntry, InboxKind } from '@/domain/notifications/notification_inbox'

export const readInboxEntry = (kind: InboxKind): JsonReader<InboxEntry> =>
  object((field, message) => {
    const id = field('eventId', filledText, null) ?? field('id', filledText)
    if (id === null) throw new FormatException('The notification has no identifier')
    return {
      id,
      kind,
      sentAt: field('createdAt', orNull(text), null) ?? field('publishedAt', orNull(text), null) ?? '',
      isRead:
        kind === 'announcement' || message.isRead === true || field('readAt', filledText, null) !== null,
      message,
    }
  })
