import type { Language } from '@/core/texts/language'

/** A text with its digits as the language writes them: a time, a date, a code. Numbers go through `formatNumber`. */
export function localDigits(text: string, language: Language): string {
  if (language !== 'fa') return text
  return text.replace(/[0-9]/g, (digit) => '۰۱۲۳۴۵۶۷۸۹'.charAt(Number(digit)))
}
