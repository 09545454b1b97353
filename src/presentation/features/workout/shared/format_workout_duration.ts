import { localDigits } from '@/core/formats/local_digits'
import type { Language } from '@/core/texts/language'

/** Minutes and seconds: "1:30", "۰:۰۵". */
export function formatWorkoutDuration(seconds: number, language: Language): string {
  const whole = Math.max(0, Math.trunc(seconds))
  return localDigits(`${Math.floor(whole / 60)}:${String(whole % 60).padStart(2, '0')}`, language)
}
