import type { Translate } from '@/core/texts/translate'

/** Returns how long two people have worked together, in days and hours. Minutes are shown only on the first day. */
export function sportsCollaborationDuration(translate: Translate, seconds: number): string {
  const minutes = Math.floor(seconds / 60)
  const hours = Math.floor(minutes / 60)
  const days = Math.floor(hours / 24)
  const parts: string[] = []
  if (days > 0) parts.push(translate.get('sports.history.days', { n: days }))
  if (hours % 24 > 0) parts.push(translate.get('sports.history.hours', { n: hours % 24 }))
  if (days === 0 && (minutes % 60 > 0 || hours === 0)) {
    parts.push(translate.get('sports.history.minutes', { n: minutes % 60 }))
  }
  return parts.join(' ')
}
