import { app } from './app'
import { calendar } from './calendar'
import { chat } from './chat'
import type { TextValues } from './define_texts'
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

type Table = typeof textTable

/** The key of a text that stands by itself. */
export type TextKey = {
  [Key in keyof Table]: Table[Key][number] extends `${string}{${string}` ? never : Key
}[keyof Table]

/** The key of a text with places for values. */
export type OpenTextKey = Exclude<keyof Table, TextKey>

/** The values that a text needs: none may be forgotten, and one that decides between two forms is a number. */
export type ValuesOf<Key extends OpenTextKey> = TextValues<Table[Key][number]>

/** Whether there is a text of that name that can be shown as it stands. */
export function isTextKey(name: string): name is TextKey {
  return Object.hasOwn(textTable, name) && !textTable[name as keyof Table][0].includes('{')
}
