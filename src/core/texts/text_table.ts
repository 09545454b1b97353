import { app } from './app'
import { calendar } from './calendar'
import { chat } from './chat'
import type { TextRow, TextValues } from './define_texts'
import { deviceSessions } from './device_sessions'
import { errors } from './errors'
import { help } from './help'
import { labels } from './labels/labels'
import type { laterTexts } from './later_texts'
import { onboarding } from './onboarding'
import { profilePrivacy } from './profile_privacy'
import { startup } from './startup'

/** What can be read from the first screen on. Keys are joined here; each module holds those of one subject. */
const firstTexts = {
  ...app,
  ...calendar,
  ...chat,
  ...deviceSessions,
  ...errors,
  ...help,
  ...labels,
  ...onboarding,
  ...profilePrivacy,
  ...startup,
}

type Table = typeof firstTexts & typeof laterTexts

/** Every text that the application shows, by its key. */
export const textTable: Record<string, TextRow> = { ...firstTexts }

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
  return Object.hasOwn(textTable, name) && !textTable[name]?.[0].includes('{')
}
