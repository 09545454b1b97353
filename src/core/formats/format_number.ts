import type { Language } from '@/core/texts/language'
import { localDigits } from './local_digits'

interface NumberOptions {
  /** Separates thousands, for amounts. Years, steps and codes are shown without separators. */
  grouped?: boolean
  /** The fixed number of decimals. By default as many as the value needs, up to three. */
  decimals?: number
}

const formats = new Map<string, Intl.NumberFormat>()

/** A number in the language's own digits: "۷۲٫۵", "72.5"; grouped: "۱۲٬۳۴۵", "12,345". */
export function formatNumber(
  value: number,
  language: Language,
  { grouped = false, decimals }: NumberOptions = {},
): string {
  // A plain integer needs no `Intl.NumberFormat`. Creating the first one takes longer than showing a list of chats.
  const isPlain = Number.isInteger(value) && value >= 0 && value < (grouped ? 1000 : 1e15)
  if (isPlain && !decimals) return localDigits(String(value), language)
  const key = `${language} ${grouped} ${decimals}`
  // Cached, because creating a format takes far longer than using it, and lists show many numbers.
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
