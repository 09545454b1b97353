export type PreferenceValue = string | boolean | readonly string[]

/** Small settings of this installation. Loaded when the application starts, then read without waiting. */
export abstract class Preferences {
  /** The value, or null when there is none or it is of another type. */
  abstract getString(key: string): string | null
  abstract getBoolean(key: string): boolean | null
  abstract getStrings(key: string): readonly string[] | null
  abstract keys(prefix?: string): string[]

  /** Stores a value, which can be read as soon as the promise resolves. Returns whether the value was stored. */
  abstract set(key: string, value: PreferenceValue): Promise<boolean>
  abstract remove(key: string): Promise<boolean>
}
