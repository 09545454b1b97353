import { formatNumber } from '@/core/formats/format_number'
import type { Translate } from '@/core/texts/translate'

/** More are not counted. */
const most = 99

/** How many messages are unread, in figures, and in words for whoever hears them. */
export function describeUnread(count: number, translate: Translate): { figures: string; words: string } {
  const n = Math.min(count, most)
  const figures = formatNumber(n, translate.language)
  return count > most
    ? { figures: `${figures}+`, words: translate.get('chat.many_unread', { n }) }
    : { figures, words: translate.get('chat.unread', { n }) }
}
