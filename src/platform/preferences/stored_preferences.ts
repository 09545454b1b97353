import { KeyValueDatabase } from '@/platform/indexed_db/key_value_database'
import { MemoryPreferences } from './memory_preferences'
import type { PreferenceValue } from './preferences'

type PreferenceDatabase = KeyValueDatabase<'preferences'>

/** Preferences in memory, with every change written to IndexedDB. */
export class StoredPreferences extends MemoryPreferences {
  private constructor(
    private readonly database: PreferenceDatabase,
    values: Iterable<readonly [string, PreferenceValue]>,
  ) {
    super(values)
  }

  static async load(name = 'preferences'): Promise<StoredPreferences> {
    const database: PreferenceDatabase = new KeyValueDatabase(name, ['preferences'])
    const values = await database.transaction('readonly', (store) => {
      const keys = store('preferences').getAllKeys()
      const stored: IDBRequest<PreferenceValue[]> = store('preferences').getAll()
      return () => stored.result.map((value, i) => [String(keys.result[i]), value] as const)
    })
    return new StoredPreferences(database, values)
  }

  override async set(key: string, value: PreferenceValue): Promise<boolean> {
    await super.set(key, value)
    return this.store((preferences) => preferences.put(value, key))
  }

  override async remove(key: string): Promise<boolean> {
    await super.remove(key)
    return this.store((preferences) => preferences.delete(key))
  }

  /** What could not be stored still holds until the application ends; the caller decides whether that will do. */
  private async store(change: (preferences: IDBObjectStore) => void): Promise<boolean> {
    try {
      await this.database.transaction('readwrite', (store) => {
        change(store('preferences'))
        return () => {}
      })
      return true
    } catch {
      return false
    }
  }
}
