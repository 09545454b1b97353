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

/** What a chat says last, in one line. Never what is sealed; nothing for the moment that opening it takes. */
export function describeLastMessage({ lastMessage, preview }: ChatViewModel, translate: Translate): string {
  const marker = markerTexts.get(lastMessage)
  if (marker) return translate.get(marker)
  if (lastMessage === '') return translate.get('label.message')
  if (!preview) return ''
  // Without a key it may still be opened later.
  const isLost = preview.status === 'keyMismatch' || preview.status === 'corrupted'
  if (isLost) return translate.get('error.e2ee_decryption_failed')
  return describeMessage(preview.type, preview.text, translate)
}

/** When a chat's last message was sent, as seen from today: the time of the day, or how many days ago. */
export function describeLastTime(sentAt: number, now: number, translate: Translate): string {
  const sent = new Date(sentAt)
  const days = dayNumber(new Date(now)) - dayNumber(sent)
  if (days <= 0) return toSendDateTimeFormated(sent, translate.language).trim()
  if (days === 1) return translate.get('label.yesterday')
  return days < 7 ? translate.get('label.days_ago', { n: days }) : toCalendarDate(sent, translate.language)
}
