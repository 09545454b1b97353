/** Secrets by key: tokens, identity keys. Durable, and unreadable in a copy of the browser's files. */
export abstract class SecureStorage {
  /** The texts of several keys, read at one moment; null where there is none. */
  abstract readAll<K extends string>(keys: readonly K[]): Promise<Record<K, string | null>>

  /** Writes (or, with null, deletes) several keys in one transaction: all of them or none. */
  abstract writeAll(entries: Readonly<Record<string, string | null>>): Promise<void>

  abstract keys(prefix: string): Promise<string[]>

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
