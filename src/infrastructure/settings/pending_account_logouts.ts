import type { Preferences } from '@/platform/preferences/preferences'

export const pendingLogoutPrefix = 'pending_account_logout_'

/** Returns the accounts whose sign-out has begun, but may have been interrupted: their tokens may still be stored. */
export function pendingAccountLogouts(preferences: Preferences): ReadonlySet<string> {
  const pending = preferences.keys(pendingLogoutPrefix).filter((key) => preferences.getBoolean(key))
  return new Set(pending.map((key) => key.slice(pendingLogoutPrefix.length)))
}
