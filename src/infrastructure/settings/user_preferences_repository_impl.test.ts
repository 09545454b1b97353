import { merge } from 'rxjs'
import { expect, it } from 'vitest'
import { SetNotificationsEnabledUseCase } from '@/application/settings/set_notifications_enabled_use_case'
import { DefaultGuard } from '@/core/errors/default_guard'
import { MemoryPreferences } from '@/platform/preferences/memory_preferences'
import { UserPreferencesRepositoryImpl } from './user_preferences_repository_impl'

const guard = new DefaultGuard({ capture: () => {} })

it('returns defaults for everything that the user has not chosen', () => {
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

it('on a full device, applies theme and language for now, but refuses to change notifications', async () => {
  class FullPreferences extends MemoryPreferences {
    override set = async () => false
  }
  const preferences = new UserPreferencesRepositoryImpl(new FullPreferences(), guard)
  const announced: unknown[] = []
  merge(preferences.notificationsEnabledStream, preferences.themeModeStream).subscribe((value) =>
    announced.push(value),
  )
  const setNotifications = new SetNotificationsEnabledUseCase(preferences, { request: async () => {} })
  expect((await setNotifications.call(false)).ok).toBe(false)
  await preferences.setThemeMode('dark')
  await preferences.setLocale('en')
  expect(preferences).toMatchObject({ notificationsEnabled: true, themeMode: 'dark', locale: 'en' })
  expect(announced).toEqual(['dark'])
})
