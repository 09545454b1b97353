import type { Language } from '@/core/texts/language'

/** Writes the digits in a time, a date or a code as the language does. For numbers, use `formatNumber`. */
export function localDigits(text: string, language: Language): string {
  if (language !== 'fa') return text
  return text.replace(/[0-9]/g, (digit) => '۰۱۲۳۴۵۶۷۸۹'.charAt(Number(digit)))
}
