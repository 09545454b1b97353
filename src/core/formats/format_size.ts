import type { Language } from '@/core/texts/language'
import { formatNumber } from './format_number'

/** "5.2MB", "340KB"; "--" if the size is unknown. */
export function toFileSizeString(bytes: number, language: Language): string {
  if (bytes < 1) return '--'
  if (bytes < 1024) return `${formatNumber(bytes, language)}B`
  if (bytes < 1024 * 1024) return `${formatNumber(bytes / 1024, language, { decimals: 0 })}KB`
  return `${formatNumber(bytes / 1024 / 1024, language, { decimals: 1 })}MB`
}
