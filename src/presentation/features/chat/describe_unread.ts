import { formatNumber } from '@/core/formats/format_number'
import type { Translate } from '@/core/texts/translate'

/** Larger numbers are shown as "99+". */
const most = 99

/** Describes the number of unread messages: `figures` for the screen, `words` for screen readers. */
export function describeUnread(count: number, translate: Translate): { figures: string; words: string } {
  const n = Math.min(count, most)
  const figures = formatNumber(n, translate.language)
  return count > most
    ? { figures: `${figures}+`, words: translate.get('chat.many_unread', { n }) }
    : { figures, words: translate.get('chat.unread', { n }) }
}
