import type { Language } from '@/core/texts/translate'

const formats = new Map<string, Intl.NumberFormat>()

/**
 * A number in the language's digits and grouping: "۱۲٬۳۴۵٫۵", "12,345.5". Without a number of decimals it has
 * those that it needs, up to three.
 */
export function formatNumber(value: number, language: Language, decimals?: number): string {
  const key = `${language} ${decimals}`
  // Making a format takes far longer than using it, and lists show many numbers.
  const format =
    formats.get(key) ??
    new Intl.NumberFormat(language, { minimumFractionDigits: decimals, maximumFractionDigits: decimals })
  formats.set(key, format)
  return format.format(value)
}
