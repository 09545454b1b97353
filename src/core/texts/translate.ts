import { createContext, useContext } from 'react'
import { formatNumber } from '@/core/formats/format_number'
import type { Language } from './language'
import { type OpenTextKey, type TextKey, textTable, type ValuesOf } from './text_table'

/** The texts of one language. Views get theirs with `useTranslate`. */
export class Translate {
  private readonly column: 0 | 1
  private counting: Intl.PluralRules | undefined

  constructor(readonly language: Language) {
    this.column = language === 'fa' ? 0 : 1
  }

  static languages(): readonly Language[] {
    return ['fa', 'en']
  }

  /** Returns a text with its placeholders filled in. Numbers are written in the language's digits. */
  get(key: TextKey): string
  get<Key extends OpenTextKey>(key: Key, values: ValuesOf<Key>): string
  get(key: string, values?: Readonly<Record<string, string | number>>): string {
    return this.getByName(key, values)
  }

  /** Returns the text that explains a failure to the user. */
  explain({ messageKey }: { messageKey: TextKey }): string {
    return this.get(messageKey)
  }

  /**
   * For keys that are composed at run time, for example from a prefix and the name of a state. Returns the key itself
   * if it has no text.
   */
  getByName(key: string, values: Readonly<Record<string, string | number>> = {}): string {
    const text = Object.hasOwn(textTable, key) ? (textTable[key]?.[this.column] ?? key) : key
    return text.replace(/\{(\w+)(?::([^}]*))?\}/g, (placeholder, name, notation) => {
      const value = Object.hasOwn(values, name) ? values[name] : undefined
      return value === undefined ? placeholder : this.write(value, notation)
    })
  }

  /** Joins texts with the comma of the language. */
  list(texts: readonly string[]): string {
    return texts.join(this.language === 'fa' ? '، ' : ', ')
  }

  private write(value: string | number, notation?: string): string {
    if (typeof value === 'string') return value
    const [one, many] = notation?.split('|') ?? []
    if (one === undefined || many === undefined) {
      return formatNumber(value, this.language, { grouped: notation === ',' })
    }
    this.counting ??= new Intl.PluralRules(this.language)
    return this.counting.select(value) === 'one' ? one : many
  }
}

export const TranslateContext = createContext(new Translate('fa'))

/** The texts in the language that the user has chosen. */
export function useTranslate(): Translate {
  return useContext(TranslateContext)
}
