import { expect, it } from 'vitest'
import { StoredPreferences } from './stored_preferences'

it('reads a change at once and finds it after a reopening', async () => {
  const name = crypto.randomUUID()
  const preferences = await StoredPreferences.load(name)
  const stored = [
    preferences.set('theme_mode', 'dark'),
    preferences.set('theme_mode', 'light'),
    preferences.set('count', 3),
    preferences.set('enabled', false),
    preferences.set('list', ['a', 'b']),
    preferences.set('gone', 'x'),
    preferences.remove('gone'),
  ]
  expect(preferences.getString('theme_mode')).toBe('light')
  expect(await Promise.all(stored)).not.toContain(false)

  const reopened = await StoredPreferences.load(name)
  expect(reopened.keys().sort()).toEqual(['count', 'enabled', 'list', 'theme_mode'])
  expect(reopened.getString('theme_mode')).toBe('light')
  expect(reopened.getString('count')).toBeNull()
  expect(reopened.getNumber('count')).toBe(3)
  expect(reopened.getBoolean('enabled')).toBe(false)
  expect(reopened.getStrings('list')).toEqual(['a', 'b'])
})

it('tells when a value was not stored', async () => {
  const preferences = await StoredPreferences.load(crypto.randomUUID())
  const notStorable = Object.assign(['a'], { extra: () => {} })
  expect(await preferences.set('list', notStorable)).toBe(false)
  expect(preferences.getStrings('list')).toEqual(notStorable)
})
