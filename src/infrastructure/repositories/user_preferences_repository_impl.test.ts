import { expect, it } from 'vitest'
import { SetNotificationsEnabledUseCase } from '@/application/use_cases/settings/set_notifications_enabled_use_case'
import { DefaultGuard } from '@/core/errors/default_guard'
import { MemoryPreferences } from '@/platform/preferences/memory_preferences'
import { UserPreferencesRepositoryImpl } from './user_preferences_repository_impl'

const guard = new DefaultGuard({ capture: () => {} })

it('has an answer to everything before anything was chosen', () => {
  const odd = new MemoryPreferences([
    ['theme_mode', 'pink'],
    ['pending_account_logout_a', true],
    ['pending_account_logout_b', false],
  ])
  expect(new UserPreferencesRepositoryImpl(odd, guard)).toMatchObject({
    themeMode: 'system',
    locale: 'fa',
    notificationsEnabled: true,
    lastUserId: null,
    pendingAccountLogouts: new Set(['a']),
  })
})

it('announces a change of notifications only when it was stored', async () => {
  class FillingPreferences extends MemoryPreferences {
    isFull = false
    override set = async (key: string, value: boolean) => !this.isFull && super.set(key, value)
  }
  const stored = new FillingPreferences()
  const preferences = new UserPreferencesRepositoryImpl(stored, guard)
  const announced: boolean[] = []
  preferences.notificationsEnabledStream.subscribe((isEnabled) => announced.push(isEnabled))
  const setNotificationsEnabled = new SetNotificationsEnabledUseCase(preferences)
  expect((await setNotificationsEnabled.call(false)).ok).toBe(true)
  stored.isFull = true
  expect((await setNotificationsEnabled.call(true)).ok).toBe(false)
  expect(announced).toEqual([false])
})
