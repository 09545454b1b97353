import { type JsonRecord, orNull, parseJson, record } from '@/core/json/json_reader'

/** The id of the session to which an access token belongs; null when the token doesn't tell. */
export function sessionIdOf(accessToken: string | null): string | null {
  const { sid } = claimsOf(accessToken)
  return typeof sid === 'string' ? sid : null
}

/** Whether the token is over at a time in milliseconds. One that doesn't tell is for the service to judge. */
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
