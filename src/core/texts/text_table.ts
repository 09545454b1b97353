import { allTexts } from './all_texts'
import type { TextRow, TextValues } from './define_texts'

type Table = typeof allTexts

/** Every text that the application shows, by its key. */
export const textTable: Readonly<Record<string, TextRow>> = allTexts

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
