/*
 * Checks that `systemOf` turns raw platform and version codes into a readable name without the
 * unknown parts.
 */
import { expect, it } from 'vitest'
import { systemOf } from './device_session'

it.each([
  ['android', '15', 'Android 15'],
  ['ios', '17_5', 'iOS 17.5'],
  ['linux', 'unknown', 'Linux'],
  ['unknown', 'unknown', ''],
])('names the system %s %s as "%s"', (platform, osVersion, name) => {
  // `systemOf` reads none of these; the type requires them.
  const session = { id: 's', loginId: 'l', clientApp: 'web', deviceName: '', isCurrent: true }
  expect(systemOf({ ...session, lastLoginAtUtc: new Date(), platform, osVersion })).toBe(name)
})
