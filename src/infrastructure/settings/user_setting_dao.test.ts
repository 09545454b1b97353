/*
 * Runs UserSettingDao against an in-memory database, so the SQL itself is put to the test. Each
 * test opens its own database through `open`, and rows of one test don't show up in the next.
 * `setting` builds a row for the account "sara" unless another one is named, which lets the tests
 * prove that accounts stay apart.
 */
import { describe, expect, it } from 'vitest'
import { openMemoryAppDatabase } from '@/infrastructure/database/memory_app_database'
import { UserSettingDao } from './user_setting_dao'

const setting = (key: string, value: string, user = 'sara') => ({
  user_account_id: user,
  setting_key: key,
  value,
})

const open = () => new UserSettingDao(openMemoryAppDatabase())

describe('UserSettingDao', () => {
  it('keeps one value for each account and key', async () => {
    const settings = open()
    await settings.upsert(setting('theme', 'dark'))
    await settings.upsert(setting('theme', 'light'))
    await settings.upsert(setting('theme', 'system', 'omid'))
    expect(await settings.findByUserIdAndKey('sara', 'theme')).toEqual(setting('theme', 'light'))
    // The result is the number of deleted rows, so the second, identical call returns 0 instead of
    // failing.
    expect(await settings.deleteByUserIdAndKey('sara', 'theme')).toBe(1)
    expect(await settings.deleteByUserIdAndKey('sara', 'theme')).toBe(0)
    expect(await settings.findByUserIdAndKey('sara', 'theme')).toBeNull()
    // The prefix search takes no account, so it still finds the row of "omid" after that of "sara"
    // is gone.
    expect(await settings.findByKeyPrefix('th')).toEqual([setting('theme', 'system', 'omid')])
    await expect(settings.upsert(setting('theme', ''))).rejects.toMatchObject({ reason: 'invalid_data' })
  })

  it('deletes only the settings that still have the confirmed value', async () => {
    const settings = open()
    await settings.upsert(setting('a', 'old'))
    await settings.upsert(setting('b', 'New'))
    await settings.upsert(setting('a', 'old', 'omid'))
    const confirmed = [
      { key: 'a', value: 'old' },
      { key: 'b', value: 'new' },
      { key: 'c', value: 'none' },
    ]
    // Only "a" is deleted. The stored "New" differs from "new" in case, "c" was never stored, and
    // the equal setting of "omid" belongs to another account.
    expect(await settings.deleteBatchIfUnchanged('sara', confirmed)).toBe(1)
    expect(await settings.findByKeyPrefix('')).toEqual([setting('b', 'New'), setting('a', 'old', 'omid')])
  })

  it('deletes at most 100 settings at a time', async () => {
    const settings = open()
    const many = Array.from({ length: 101 }, (_, i) => ({ key: `k${i}`, value: 'v' }))
    await settings.upsert(setting('k0', 'v'))
    await expect(settings.deleteBatchIfUnchanged('sara', many)).rejects.toThrow('Maximum 100')
    expect(await settings.deleteBatchIfUnchanged('sara', [])).toBe(0)
    // 100 is the largest batch allowed. Only "k0" is stored, so 99 of the pairs match nothing and
    // the count is 1.
    expect(await settings.deleteBatchIfUnchanged('sara', many.slice(0, 100))).toBe(1)
  })

  it('only moves a deadline forward', async () => {
    const settings = open()
    const stored: (string | undefined)[] = []
    await settings.upsert(setting('broken', 'abc'))
    // The step from 9 to 10 shows that values are compared as numbers, because as text "9" would
    // be the later one. SQLite casts "abc" to 0, so 5 replaces it.
    for (const [key, deadline] of [
      ['wait', 9],
      ['wait', 10],
      ['wait', 9],
      ['broken', 5],
    ] as const) {
      await settings.extendDeadline('sara', key, deadline)
      stored.push((await settings.findByUserIdAndKey('sara', key))?.value)
    }
    expect(stored).toEqual(['9', '10', '10', '5'])
  })
})
