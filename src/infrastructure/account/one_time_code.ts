import { FormatException } from '@/core/exceptions/format_exception'
import { normalizeNumericInput } from '@/core/formats/numeric_input'

/** A typed one-time code as the number that the services expect. */
export function parseOneTimeCode(code: string): number {
  const digits = normalizeNumericInput(code).trim()
  if (!/^\d+$/.test(digits)) throw new FormatException('A one-time code has only digits')
  return Number(digits)
}

/**
 * The token of a code that was sent, which a service answers as a text: a bare one, or in JSON's quotes. Without one
 * no code was sent, nor when a gateway in between answers with a page of its own.
 */
export function readCodeToken(answer: string): string {
  const token = answer.trim().replace(/^"(.*)"$/s, '$1')
  if (!/^[^\s<]+$/.test(token)) throw new FormatException('The answer is not a token')
  return token
}
