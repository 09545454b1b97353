import { expect, it } from 'vitest'
import { StoredPreferences } from './stored_preferences'

it('returns the last change, also after the database is opened again', async () => {
  const name = crypto.randomUUID()
  const preferences = await StoredPreferences.load(name)
  const stored = [
    preferences.set('theme_mode', 'dark'),
    preferences.set('theme_mode', 'light'),
    preferences.set('enabled', false),
    preferences.set('list', ['a', 'b']),
    preferences.set('gone', 'x'),
    preferences.remove('gone'),
  ]
  expect(await Promise.all(stored)).not.toContain(false)
  expect(preferences.getString('theme_mode')).toBe('light')

  const reopened = await StoredPreferences.load(name)
  expect(reopened.keys().sort()).toEqual(['enabled', 'list', 'theme_mode'])
  expect(reopened.getString('theme_mode')).toBe('light')
  expect(reopened.getString('enabled')).toBeNull()
  expect(reopened.getBoolean('enabled')).toBe(false)
  expect(reopened.getStrings('list')).toEqual(['a', 'b'])
})

it('keeps the present value if a new one cannot be stored', async () => {
  const preferences = await StoredPreferences.load(crypto.randomUUID())
  const notStorable = Object.assign(['a'], { extra: () => {} })
  await preferences.set('list', ['b'])
  expect(await preferences.set('list', notStorable)).toBe(false)
  expect(preferences.getStrings('list')).toEqual(['b'])
})
