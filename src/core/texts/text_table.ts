import { app } from './app'
import { calendar } from './calendar'
import { chat } from './chat'
import { deviceSessions } from './device_sessions'
import { errors } from './errors'
import { financial } from './financial'
import { guide } from './guide'
import { help } from './help'
import { labels } from './labels/labels'
import { notifications } from './notifications'
import { onboarding } from './onboarding'
import { payments } from './payments'
import { profilePrivacy } from './profile_privacy'
import { sports } from './sports'
import { startup } from './startup'
import { workout } from './workout/workout'

/** Every text that the application shows. Keys are joined here; each module holds those of one subject. */
export const textTable = {
  ...app,
  ...calendar,
  ...chat,
  ...deviceSessions,
  ...errors,
  ...financial,
  ...guide,
  ...help,
  ...labels,
  ...notifications,
  ...onboarding,
  ...payments,
  ...profilePrivacy,
  ...sports,
  ...startup,
  ...workout,
}

export type TextKey = keyof typeof textTable
