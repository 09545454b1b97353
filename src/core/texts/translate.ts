import { createContext, useContext } from 'react'
import { formatNumber } from '../extensions/format_number'
import type { TextRow } from './define_texts'
import { type TextKey, textTable } from './text_table'

export type Language = 'fa' | 'en'

/** The texts of one language. Views get theirs with `useTranslate`. */
export class Translate {
  private readonly column: 0 | 1

  constructor(readonly language: Language) {
    this.column = language === 'fa' ? 0 : 1
  }

  static languages(): readonly Language[] {
    return ['fa', 'en']
  }

  /** The text of a key, with `{name}` replaced by the value of that name; numbers are written in the language’s digits. */
  get(key: TextKey, values: Readonly<Record<string, string | number>> = {}): string {
    return this.getByName(key, values)
  }

  /**
   * The text of a key that comes into being at run time: the key of a failure, a server's code, a prefix with
   * the name of a state. A key without a text shows itself.
   */
  getByName(key: string, values: Readonly<Record<string, string | number>> = {}): string {
    const row: TextRow | undefined = Object.hasOwn(textTable, key) ? textTable[key as TextKey] : undefined
    const text = row ? row[this.column] : key
    return text.replace(/\{(\w+)\}/g, (placeholder, name) => {
      const value = Object.hasOwn(values, name) ? values[name] : placeholder
      return typeof value === 'number' ? formatNumber(value, this.language) : String(value)
    })
  }
}

export const TranslateContext = createContext(new Translate('fa'))

/** The texts in the language that the user has chosen. */
export function useTranslate(): Translate {
  return useContext(TranslateContext)
}
