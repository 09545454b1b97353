import { FormatException } from '@/core/exceptions/format_exception'
import { normalizeNumericInput } from '@/core/helpers/numeric_input'

/** A typed one-time code as the number that the services expect. */
export function parseOneTimeCode(code: string): number {
  const digits = normalizeNumericInput(code).trim()
  if (!/^\d+$/.test(digits)) throw new FormatException('A one-time code has only digits')
  return Number(digits)
}

/** The token that a service answers as a bare text. The page of a gateway in between is none: no code was sent. */
export function checkCodeToken(token: string): string {
  if (/[\s<]/.test(token)) throw new FormatException('The answer is not a token')
  return token
}
