import { allTexts } from './all_texts'
import type { TextRow, TextValues } from './define_texts'

type Table = typeof allTexts

/** The application's own texts, by their keys. */
export const textTable: Readonly<Record<string, TextRow>> = allTexts

/** The key of a text without placeholders. */
export type TextKey = {
  [Key in keyof Table]: Table[Key][number] extends `${string}{${string}` ? never : Key
}[keyof Table]

/** The key of a text with placeholders. */
export type OpenTextKey = Exclude<keyof Table, TextKey>

/** The values for the placeholders of a text. None of them may be missing. */
export type ValuesOf<Key extends OpenTextKey> = TextValues<Table[Key][number]>

/** Whether the name is the key of a text without placeholders. */
export function isTextKey(name: string): name is TextKey {
  return Object.hasOwn(textTable, name) && !textTable[name]?.[0].includes('{')
}
