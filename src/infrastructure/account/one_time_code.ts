import { FormatException } from '@/core/exceptions/format_exception'
import { normalizeNumericInput } from '@/core/formats/numeric_input'

/** Converts a one-time code that the user has typed to the number that the services expect. */
export function parseOneTimeCode(code: string): number {
  const digits = normalizeNumericInput(code).trim()
  if (!/^\d+$/.test(digits)) throw new FormatException('A one-time code has only digits')
  return Number(digits)
}

/**
 * Reads the token that belongs to a code that was sent. It comes as plain text, perhaps in quotes. Throws for anything
 * else, such as the sign-in page of a Wi-Fi network or an error as JSON, because then no code was sent.
 */
export function readCodeToken(answer: string): string {
  const token = answer.trim().replace(/^"(.*)"$/s, '$1')
  if (!/^[^\s<{]+$/.test(token)) throw new FormatException('The answer is not a token')
  return token
}
