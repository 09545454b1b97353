import type { Language } from '@/core/texts/translate'

/** The text with its digits as the language writes them: for years, codes and dates, which take no grouping. */
export function localDigits(text: string | number, language: Language): string {
  if (language !== 'fa') return String(text)
  return String(text).replace(/[0-9]/g, (digit) => '۰۱۲۳۴۵۶۷۸۹'.charAt(Number(digit)))
}
