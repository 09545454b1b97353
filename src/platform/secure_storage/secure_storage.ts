/**
 * - `unreadable`: the key that sealed the value is lost, or the value is damaged. It will not come back; a new
 *   one can be written in its place.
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
 * Secrets by key: tokens, identity keys. Durable, and sealed with a key that no script can read out. That key lies in
 * the browser's files too, so whoever copies them all has the secrets.
 */
export abstract class SecureStorage {
  /** Writes (or, with null, deletes) several keys in one transaction: all of them or none. */
  abstract writeAll(entries: Readonly<Record<string, string | null>>): Promise<void>

  abstract keys(prefix: string): Promise<string[]>

  /** Read at one moment. In place of a text that cannot be opened stands the error that says so. */
  protected abstract readValues(keys: readonly string[]): Promise<(string | null | SecureStorageError)[]>

  /** The texts of several keys, read at one moment; null where there is none. */
  async readAll<K extends string>(keys: readonly K[]): Promise<Record<K, string | null>> {
    const values = await this.readValues(keys)
    return byKey(keys, (i) => {
      const value = values[i] ?? null
      if (value instanceof SecureStorageError) throw value
      return value
    })
  }

  /** The same for whoever can do with a part: a text that will never open again is null, and spoils no other. */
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
