/*
 * Turns raw seconds and bytes into short display texts, with digits in the user's language.
 */
import type { Language } from '@/core/texts/language'
import { formatNumber } from './format_number'
import { localDigits } from './local_digits'

/** How long something plays: "۰۳:۰۷", "03:07", and from an hour on "1:02:03". */
export function toClockString(seconds: number, language: Language): string {
  // Negative input counts as 0, and fractions are cut off, so 59.9 still shows as 00:59.
  const whole = Math.max(0, Math.floor(seconds))
  const hours = Math.floor(whole / 3600)
  // 3723 seconds give 1 hour and ["02", "03"]; hours stay unpadded.
  const rest = [Math.floor(whole / 60) % 60, whole % 60].map((part) => String(part).padStart(2, '0'))
  return localDigits([...(hours > 0 ? [hours] : []), ...rest].join(':'), language)
}

/** "5.2MB", "340KB"; "--" while nobody knows. */
export function toFileSizeString(bytes: number, language: Language): string {
  if (bytes < 1) return '--'
  if (bytes < 1024) return `${formatNumber(bytes, language)}B`
  if (bytes < 1024 * 1024) return `${formatNumber(bytes / 1024, language, { decimals: 0 })}KB`
  return `${formatNumber(bytes / 1024 / 1024, language, { decimals: 1 })}MB`
}
