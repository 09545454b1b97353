import { SecureStorage, type SecureStorageError } from './secure_storage'

export class MemorySecureStorage extends SecureStorage {
  private readonly values = new Map<string, string>()

  async writeAll(entries: Readonly<Record<string, string | null>>): Promise<void> {
    for (const [key, value] of Object.entries(entries)) {
      if (value === null) this.values.delete(key)
      else this.values.set(key, value)
    }
  }

  async keys(prefix: string): Promise<string[]> {
    return [...this.values.keys()].filter((key) => key.startsWith(prefix))
  }

  protected async readValues(keys: readonly string[]): Promise<(string | null | SecureStorageError)[]> {
    return keys.map((key) => this.values.get(key) ?? null)
  }
}
