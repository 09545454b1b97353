import type { Language } from '@/core/texts/language'
import { localDigits } from './local_digits'

/** A position in a recording, or its length: "۰۳:۰۷", "03:07", and from an hour on "1:02:03". */
export function toClockString(seconds: number, language: Language): string {
  const whole = Math.max(0, Math.floor(seconds))
  const hours = Math.floor(whole / 3600)
  const rest = [Math.floor(whole / 60) % 60, whole % 60].map((part) => String(part).padStart(2, '0'))
  return localDigits([...(hours > 0 ? [hours] : []), ...rest].join(':'), language)
}

/** The remaining time of a countdown in minutes and seconds, without hours: "01:30", "۹۰:۰۰". */
export function toCountdownString(seconds: number, language: Language): string {
  const parts = [Math.floor(seconds / 60), seconds % 60]
  return localDigits(parts.map((part) => String(part).padStart(2, '0')).join(':'), language)
}
