import { type JsonRecord, orNull, parseJson, record } from '@/core/json/json_reader'

/** Returns the id of the session to which an access token belongs; null if it cannot be read from the token. */
export function sessionIdOf(accessToken: string | null): string | null {
  const { sid } = claimsOf(accessToken)
  return typeof sid === 'string' ? sid : null
}

/** Returns whether the token has expired at the time `now`, in milliseconds; false if the token does not say when. */
export function hasExpired(accessToken: string, now: number): boolean {
  const { exp } = claimsOf(accessToken)
  return typeof exp === 'number' && exp * 1000 <= now
}

function claimsOf(accessToken: string | null): JsonRecord {
  try {
    const payload = atob((accessToken?.split('.')[1] ?? '').replace(/-/g, '+').replace(/_/g, '/'))
    const bytes = Uint8Array.from(payload, (character) => character.charCodeAt(0))
    return parseJson(new TextDecoder('utf-8', { fatal: true }).decode(bytes), orNull(record)) ?? {}
  } catch {
    return {}
  }
}
