import { Subject } from 'rxjs'
import { expect, it } from 'vitest'
import { StorageFailure } from '@/core/errors/failure'
import { failed, type Result, success } from '@/core/errors/result'
import type { Language } from '@/core/texts/language'
import { ManualNotificationPermission } from '@/platform/notifications/manual_notification_permission'
import { SettingsCubit } from './settings_cubit'

/** Opens the settings. Changes of the notification switch wait until the test answers them. */
function open() {
  const locales = new Subject<Language>()
  const notifications = new Subject<boolean>()
  const changes: { isEnabled: boolean; answer: (result: Result<void>) => void }[] = []
  const preferences = {
    locale: 'fa' as const,
    localeStream: locales,
    setLocale: async (language: Language) => locales.next(language),
    notificationsEnabled: true,
    notificationsEnabledStream: notifications,
  }
  const permission = new ManualNotificationPermission('allowed')
  notifications.subscribe((isEnabled) => {
    preferences.notificationsEnabled = isEnabled
  })
  const cubit = new SettingsCubit(preferences, permission, {
    call: (isEnabled) => new Promise((answer) => changes.push({ isEnabled, answer })),
  })
  return { cubit, locales, notifications, permission, changes }
}

const settled = () => new Promise((resolve) => setTimeout(resolve))

it('saves changes of the notification switch one after another', async () => {
  const { cubit, changes } = open()
  void cubit.changeNotifications(false)
  void cubit.changeNotifications(true)
  await settled()
  expect([changes.length, cubit.state.changingNotifications]).toEqual([1, true])
  changes[0]?.answer(success())
  await settled()
  expect(changes.map(({ isEnabled }) => isEnabled)).toEqual([false, true])
  changes[1]?.answer(success())
  await settled()
  expect(cubit.state.changingNotifications).toBe(false)
})

it('reports each failed attempt, and leaves the switch as it was', async () => {
  const { cubit, changes } = open()
  const errors: string[] = []
  cubit.effects.subscribe((errorKey) => errors.push(errorKey))
  for (const attempt of [0, 1]) {
    void cubit.changeNotifications(false)
    await settled()
    changes[attempt]?.answer(failed(new StorageFailure()))
    await settled()
  }
  const key = 'settings.notifications_save_failed'
  expect(errors).toEqual([key, key])
  expect(cubit.state.notificationsEnabled).toBe(true)
})

it('shows preferences that were changed elsewhere', () => {
  const { cubit, locales, notifications } = open()
  locales.next('en')
  notifications.next(false)
  expect(cubit.state).toMatchObject({ language: 'en', notificationsEnabled: false })
})

it('shows notifications as off until the user has decided about the permission, and reports a refused permission', () => {
  const { cubit, notifications, permission } = open()
  const shown = () => [cubit.state.notificationsEnabled, cubit.state.notificationsRefused]
  permission.change('undecided')
  expect(shown()).toEqual([false, false])
  permission.change('refused')
  expect(shown()).toEqual([true, true])
  notifications.next(false)
  expect(shown()).toEqual([false, false])
})
