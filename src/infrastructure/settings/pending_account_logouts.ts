import type { Preferences } from '@/platform/preferences/preferences'

export const pendingLogoutPrefix = 'pending_account_logout_'

/** Accounts whose sign-out has begun, and was perhaps cut short: their tokens may still be there. */
export function pendingAccountLogouts(preferences: Preferences): ReadonlySet<string> {
  const pending = preferences.keys(pendingLogoutPrefix).filter((key) => preferences.getBoolean(key))
  return new Set(pending.map((key) => key.slice(pendingLogoutPrefix.length)))
}
