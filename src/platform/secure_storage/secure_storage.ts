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

/** Secrets by key: tokens, identity keys. Durable, and unreadable in a copy of the browser's files. */
export abstract class SecureStorage {
  /** Writes (or, with null, deletes) several keys in one transaction: all of them or none. */
  abstract writeAll(entries: Readonly<Record<string, string | null>>): Promise<void>

  abstract keys(prefix: string): Promise<string[]>

  protected abstract readValues(keys: readonly string[]): Promise<(string | null)[]>

  /** The texts of several keys, read at one moment; null where there is none. */
  async readAll<K extends string>(keys: readonly K[]): Promise<Record<K, string | null>> {
    const values = await this.readValues(keys)
    return Object.fromEntries(keys.map((key, i) => [key, values[i]])) as Record<K, string | null>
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
