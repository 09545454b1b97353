import { Preferences, type PreferenceValue } from './preferences'

export class MemoryPreferences extends Preferences {
  protected readonly values: Map<string, PreferenceValue>

  constructor(values: Iterable<readonly [string, PreferenceValue]> = []) {
    super()
    this.values = new Map(values)
  }

  getString(key: string): string | null {
    const value = this.values.get(key)
    return typeof value === 'string' ? value : null
  }

  getBoolean(key: string): boolean | null {
    const value = this.values.get(key)
    return typeof value === 'boolean' ? value : null
  }

  getStrings(key: string): readonly string[] | null {
    const value = this.values.get(key)
    return typeof value === 'object' ? value : null
  }

  keys(prefix = ''): string[] {
    return [...this.values.keys()].filter((key) => key.startsWith(prefix))
  }

  async set(key: string, value: PreferenceValue): Promise<boolean> {
    this.values.set(key, value)
    return true
  }

  async remove(key: string): Promise<boolean> {
    this.values.delete(key)
    return true
  }
}
