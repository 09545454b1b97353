import { Subject } from 'rxjs'
import { expect, it } from 'vitest'
import { StorageFailure } from '@/core/errors/failure'
import { failed, type Result, success } from '@/core/errors/result'
import type { Language } from '@/core/texts/translate'
import { ManualNotificationPermission } from '@/platform/notifications/manual_notification_permission'
import { SettingsBloc } from './settings_bloc'
import { ChangeNotificationsEvent } from './settings_event'

/** Settings whose notification switch waits until the test answers it. */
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
  const bloc = new SettingsBloc(preferences, permission, {
    call: (isEnabled) => new Promise((answer) => changes.push({ isEnabled, answer })),
  })
  return { bloc, locales, notifications, permission, changes }
}

const settled = () => new Promise((resolve) => setTimeout(resolve))

it('switches notifications one wish after another', async () => {
  const { bloc, changes } = open()
  bloc.add(new ChangeNotificationsEvent(false))
  bloc.add(new ChangeNotificationsEvent(true))
  expect([changes.length, bloc.state.changingNotifications]).toEqual([1, true])
  changes[0]?.answer(success())
  await settled()
  expect(changes.map(({ isEnabled }) => isEnabled)).toEqual([false, true])
  changes[1]?.answer(success())
  await settled()
  expect(bloc.state.changingNotifications).toBe(false)
})

it('tells of each failed attempt, and leaves the switch as it was', async () => {
  const { bloc, changes } = open()
  const errors: string[] = []
  bloc.effects.subscribe((errorKey) => errors.push(errorKey))
  for (const attempt of [0, 1]) {
    bloc.add(new ChangeNotificationsEvent(false))
    changes[attempt]?.answer(failed(new StorageFailure()))
    await settled()
  }
  const key = 'settings.notifications_save_failed'
  expect(errors).toEqual([key, key])
  expect(bloc.state.notificationsEnabled).toBe(true)
})

it('follows what is changed elsewhere', () => {
  const { bloc, locales, notifications } = open()
  locales.next('en')
  notifications.next(false)
  expect(bloc.state).toMatchObject({ language: 'en', notificationsEnabled: false })
})

it('shows whether notifications can really come, and why not', () => {
  const { bloc, notifications, permission } = open()
  const shown = () => [bloc.state.notificationsEnabled, bloc.state.notificationsRefused]
  permission.change('undecided')
  expect(shown()).toEqual([false, false])
  permission.change('refused')
  expect(shown()).toEqual([true, true])
  notifications.next(false)
  expect(shown()).toEqual([false, false])
})
