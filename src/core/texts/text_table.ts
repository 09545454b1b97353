import { app } from './app'
import { calendar } from './calendar'
import { deviceSessions } from './device_sessions'
import { errors } from './errors'
import { labels } from './labels/labels'
import { notifications } from './notifications'
import { onboarding } from './onboarding'
import { startup } from './startup'
import { workout } from './workout/workout'

/** Every text that the application shows. Keys are joined here; each module holds those of one subject. */
export const textTable = {
  ...app,
  ...calendar,
  ...deviceSessions,
  ...errors,
  ...labels,
  ...notifications,
  ...onboarding,
  ...startup,
  ...workout,
}

export type TextKey = keyof typeof textTable
