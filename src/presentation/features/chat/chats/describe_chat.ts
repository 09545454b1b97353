import { toCalendarDate, toSendDateTimeFormated } from '@/core/formats/format_date'
import { dayNumber } from '@/core/json/calendar_day'
import type { TextKey } from '@/core/texts/text_table'
import type { Translate } from '@/core/texts/translate'
import { chatPreviewMarkers } from '@/domain/chat/chats/chat'
import { describeMessage } from '@/presentation/shared/messages/describe_message'
import type { ChatViewModel } from './models/chat_view_model'

const markerTexts = new Map<string, TextKey>([
  [chatPreviewMarkers.historyCleared, 'chat.history_cleared'],
  [chatPreviewMarkers.timed, 'chat.inbox_timed_message'],
  [chatPreviewMarkers.resolving, 'chat.inbox_preview_pending'],
])

/**
 * Describes a chat's last message in one line, without encrypted text. Empty before the first attempt to decrypt, and
 * if the stored preview is damaged.
 */
export function describeLastMessage({ lastMessage, preview }: ChatViewModel, translate: Translate): string {
  const marker = markerTexts.get(lastMessage)
  if (marker) return translate.get(marker)
  if (lastMessage === '') return translate.get('label.message')
  if (!preview) return ''
  // After other failures the message may still be decrypted later, for example once its key has arrived.
  const isLost = preview.status === 'keyMismatch' || preview.status === 'corrupted'
  if (isLost) return translate.get('error.e2ee_decryption_failed')
  return describeMessage(preview.type, preview.text, translate)
}

/**
 * Describes when the last message was sent: the time if today, "yesterday", the number of days if within a week, else
 * the date.
 */
export function describeLastTime(sentAt: number, now: number, translate: Translate): string {
  const sent = new Date(sentAt)
  const days = dayNumber(new Date(now)) - dayNumber(sent)
  if (days <= 0) return toSendDateTimeFormated(sent, translate.language).trim()
  if (days === 1) return translate.get('label.yesterday')
  return days < 7 ? translate.get('label.days_ago', { n: days }) : toCalendarDate(sent, translate.language)
}
