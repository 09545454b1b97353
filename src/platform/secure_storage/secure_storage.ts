/**
 * - `unreadable`: the value's encryption key is lost, or the value is damaged. It cannot be restored, but a new value
 *   can be written in its place.
 * - `no_space`: the browser has no room left.
 */
export type SecureStorageFault = 'unreadable' | 'no_space' | 'failed'

export class SecureStorageError extends Error {
  override readonly name = 'SecureStorageError'

  constructor(
    readonly reason: SecureStorageFault,
    message: string,
    cause: unknown,
  ) {
    super(message, { cause })
  }
}

/**
 * Stores secrets by key, such as tokens and identity keys, durably and encrypted. No script can read out the encryption
 * key, but it is in the browser's files too: whoever copies them all has the secrets.
 */
export abstract class SecureStorage {
  /** Writes (or, with null, deletes) several keys in one transaction: all of them or none. */
  abstract writeAll(entries: Readonly<Record<string, string | null>>): Promise<void>

  abstract keys(prefix: string): Promise<string[]>

  /** Reads several keys in one transaction. For a text that cannot be decrypted, the list holds the error. */
  protected abstract readValues(keys: readonly string[]): Promise<(string | null | SecureStorageError)[]>

  /** Reads several keys in one transaction; null where there is no text. Throws if one cannot be decrypted. */
  async readAll<K extends string>(keys: readonly K[]): Promise<Record<K, string | null>> {
    const values = await this.readValues(keys)
    return byKey(keys, (i) => {
      const value = values[i] ?? null
      if (value instanceof SecureStorageError) throw value
      return value
    })
  }

  /** Like `readAll`, but with null for a text that cannot be decrypted, so that the others can still be used. */
  async readIntact<K extends string>(keys: readonly K[]): Promise<Record<K, string | null>> {
    const values = await this.readValues(keys)
    return byKey(keys, (i) => {
      const value = values[i] ?? null
      return value instanceof SecureStorageError ? null : value
    })
  }

  async read(key: string): Promise<string | null> {
    return (await this.readAll([key]))[key] ?? null
  }

  write(key: string, value: string): Promise<void> {
    return this.writeAll({ [key]: value })
  }

  delete(...keys: string[]): Promise<void> {
    return this.writeAll(Object.fromEntries(keys.map((key) => [key, null])))
  }
}

function byKey<K extends string>(
  keys: readonly K[],
  read: (i: number) => string | null,
): Record<K, string | null> {
  return Object.fromEntries(keys.map((key, i) => [key, read(i)])) as Record<K, string | null>
}
