import { KeyValueDatabase } from '@/platform/indexed_db/key_value_database'
import { MemoryPreferences } from './memory_preferences'
import type { PreferenceValue } from './preferences'

type PreferenceDatabase = KeyValueDatabase<'preferences'>

/** Preferences in IndexedDB, with a copy in memory to read from. */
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
    return (await this.store((preferences) => preferences.put(value, key))) && super.set(key, value)
  }

  override async remove(key: string): Promise<boolean> {
    return (await this.store((preferences) => preferences.delete(key))) && super.remove(key)
  }

  private async store(change: (preferences: IDBObjectStore) => void): Promise<boolean> {
    try {
      await this.database.transaction('readwrite', (store) => {
        const preferences = store('preferences')
        change(preferences)
        // Without this, IndexedDB would wait for the request's result before it commits, and a page that closes
        // meanwhile would lose the change.
        preferences.transaction.commit()
        return () => {}
      })
      return true
    } catch {
      return false
    }
  }
}
