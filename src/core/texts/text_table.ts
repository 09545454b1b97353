import { startup } from './startup'

/** Every text that the application shows, one module per family of keys. */
export const textTable = {
  ...startup,
}

export type TextKey = keyof typeof textTable
