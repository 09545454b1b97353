import type { Language } from '@/core/texts/language'
import { localDigits } from './local_digits'

interface NumberOptions {
  /** Amounts are easier to read in groups; years, steps and codes have none. */
  grouped?: boolean
  /** Always so many; without it as many as the number needs, up to three. */
  decimals?: number
}

const formats = new Map<string, Intl.NumberFormat>()

/** A number in the language's own digits: "۷۲٫۵", "72.5"; grouped: "۱۲٬۳۴۵", "12,345". */
export function formatNumber(
  value: number,
  language: Language,
  { grouped = false, decimals }: NumberOptions = {},
): string {
  // The first format of a language takes longer to make than a list of chats to show, and these need none.
  const isPlain = Number.isInteger(value) && value >= 0 && value < (grouped ? 1000 : 1e15)
  if (isPlain && !decimals) return localDigits(String(value), language)
  const key = `${language} ${grouped} ${decimals}`
  // Making a format takes far longer than using it, and lists show many numbers.
  const format =
    formats.get(key) ??
    new Intl.NumberFormat(language, {
      useGrouping: grouped,
      minimumFractionDigits: decimals,
      maximumFractionDigits: decimals,
    })
  formats.set(key, format)
  return format.format(value)
}
