import { app } from './app'
import { calendar } from './calendar'
import { errors } from './errors'
import { labels } from './labels/labels'
import { startup } from './startup'

/** Every text that the application shows. Keys are joined here; each module holds those of one subject. */
export const textTable = {
  ...app,
  ...calendar,
  ...errors,
  ...labels,
  ...startup,
}

export type TextKey = keyof typeof textTable
