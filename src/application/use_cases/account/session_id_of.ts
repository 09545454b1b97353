/** The id of the session to which an access token belongs; null when the token doesn't tell. */
export function sessionIdOf(accessToken: string | null): string | null {
  const payload = accessToken?.split('.')[1]
  if (payload === undefined) return null
  try {
    const bytes = Uint8Array.from(atob(payload.replace(/-/g, '+').replace(/_/g, '/')), (char) =>
      char.charCodeAt(0),
    )
    const claims: unknown = JSON.parse(new TextDecoder('utf-8', { fatal: true }).decode(bytes))
    const isNamed = typeof claims === 'object' && claims !== null && 'sid' in claims
    return isNamed && typeof claims.sid === 'string' ? claims.sid : null
  } catch {
    return null
  }
}
