import { FormatException } from '@/core/exceptions/format_exception'
import { normalizeNumericInput } from '@/core/helpers/numeric_input'

/** A typed one-time code as the number that the services expect. */
export function parseOneTimeCode(code: string): number {
  const digits = normalizeNumericInput(code).trim()
  if (!/^\d+$/.test(digits)) throw new FormatException('A one-time code has only digits')
  return Number(digits)
}
