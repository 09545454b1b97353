/*
 * Turns what is known about a user into one line of text and a flag for being online. The checks
 * run from the strongest statement to the weakest, and the first that applies decides; only the
 * last one needs the age of the visit.
 */
import { toCalendarDate } from '@/core/formats/format_date'
import type { Translate } from '@/core/texts/translate'
import type { UserState } from '@/domain/presence/user_state'

const minute = 60_000
const hour = 60 * minute
const day = 24 * hour

export interface PresenceText {
  readonly text: string
  readonly isOnline: boolean
}

/**
 * Returns null if the user's presence is unknown. A user who blocks this account looks like one who has been away for a
 * long time.
 */
export function describePresence(
  state: UserState | null,
  now: number,
  translate: Translate,
): PresenceText | null {
  // A block is enough to go on, even if the presence itself is unknown.
  if (!state || !(state.presenceKnown || state.hasBlockedMe)) return null
  const away = (text: string) => ({ text, isOnline: false })
  if (state.isDeleted) return away(translate.get('label.account_deleted'))
  // Has to come before the online check, or a user who blocks this account would still be shown as
  // online.
  if (state.hasBlockedMe) return away(translate.get('label.long_time_ago'))
  if (state.isOnline) return { text: translate.get('label.online'), isOnline: true }
  if (state.lastSeen === null) return away(translate.get('label.long_time_ago'))
  return away(translate.get('label.last_seen', { time: describeTime(state.lastSeen, now, translate) }))
}

/**
 * Counts elapsed time, not calendar days: 23 hours ago stays in hours even if midnight has passed,
 * and "yesterday" means 24 to 48 hours.
 */
function describeTime(time: number, now: number, translate: Translate): string {
  const age = now - time
  // Also catches negative ages, when `time` is later than `now`.
  if (age < minute) return translate.get('label.just_now')
  if (age < hour) return translate.get('label.minutes_ago', { n: Math.floor(age / minute) })
  if (age < day) return translate.get('label.hours_ago', { n: Math.floor(age / hour) })
  if (age < 2 * day) return translate.get('label.yesterday')
  if (age < 7 * day) return translate.get('label.days_ago', { n: Math.floor(age / day) })
  return toCalendarDate(new Date(time), translate.language)
}
