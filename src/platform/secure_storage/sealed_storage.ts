import { KeyValueDatabase } from '@/platform/indexed_db/key_value_database'
import { SecureStorage, SecureStorageError, type SecureStorageFault } from './secure_storage'

interface SealedValue {
  readonly nonce: Uint8Array<ArrayBuffer>
  readonly box: ArrayBuffer
}

/** All values by key. For a text that cannot be decrypted, the map holds the error. */
type AllValues = ReadonlyMap<string, string | SecureStorageError>

const sealingKeyName = 'sealing_key'

const startDuration = 10_000

/**
 * Stores values encrypted with an AES-GCM key that no script can read out; both are in IndexedDB. Values are encrypted
 * before a transaction and decrypted after it, because IndexedDB would commit the transaction while WebCrypto is
 * working.
 */
export class SealedStorage extends SecureStorage {
  private readonly database: KeyValueDatabase<'keys' | 'values'>
  private early: Promise<AllValues | null> | null = null

  constructor(name = 'secure_storage') {
    super()
    this.database = new KeyValueDatabase(name, ['keys', 'values'])
  }

  /**
   * Reads all values in advance, because single reads would make the start slower. Later reads use this copy until
   * something is written, and for ten seconds at most, so that secrets do not stay in memory. Call it only where nobody
   * else writes, and before the first write.
   */
  async readEarly(): Promise<void> {
    this.early = this.readEverything().catch(() => null)
    setTimeout(() => (this.early = null), startDuration)
    await this.early
  }

  writeAll(entries: Readonly<Record<string, string | null>>): Promise<void> {
    this.early = null
    return reporting(async () => {
      const sealingKey = await this.getSealingKey()
      const values = Object.entries(entries).map(
        async ([key, text]) => [key, text === null ? null : await seal(sealingKey, key, text)] as const,
      )
      const sealed = await Promise.all(values)
      await this.database.transaction('readwrite', (store) => {
        for (const [key, value] of sealed) {
          if (value) store('values').put(value, key)
          else store('values').delete(key)
        }
        return () => {}
      })
    })
  }

  keys(prefix: string): Promise<string[]> {
    return reporting(async () => {
      const early = await this.early
      if (early) return [...early.keys()].filter((key) => key.startsWith(prefix))
      const keys = await this.database.transaction('readonly', (store) => {
        const request = store('values').getAllKeys()
        return () => request.result
      })
      return keys.map(String).filter((key) => key.startsWith(prefix))
    })
  }

  protected readValues(keys: readonly string[]): Promise<(string | null | SecureStorageError)[]> {
    return reporting(async () => {
      const early = await this.early
      if (early) return keys.map((key) => early.get(key) ?? null)
      const { sealingKey, values } = await this.database.transaction('readonly', (store) => {
        const key: IDBRequest<CryptoKey | undefined> = store('keys').get(sealingKeyName)
        const requests = keys.map((name): IDBRequest<SealedValue | undefined> => store('values').get(name))
        return () => ({ sealingKey: key.result, values: requests.map((request) => request.result) })
      })
      return Promise.all(values.map((value, i) => (value ? open(sealingKey, keys[i] ?? '', value) : null)))
    })
  }

  private async readEverything(): Promise<AllValues> {
    const { sealingKey, keys, values } = await this.database.transaction('readonly', (store) => {
      const key: IDBRequest<CryptoKey | undefined> = store('keys').get(sealingKeyName)
      const names = store('values').getAllKeys()
      const sealed: IDBRequest<SealedValue[]> = store('values').getAll()
      return () => ({ sealingKey: key.result, keys: names.result.map(String), values: sealed.result })
    })
    const texts = await Promise.all(values.map((value, i) => open(sealingKey, keys[i] ?? '', value)))
    return new Map(texts.map((text, i) => [keys[i] ?? '', text]))
  }

  /** Returns the stored key. Creates one if there is none yet, or if it was lost. */
  private async getSealingKey(): Promise<CryptoKey> {
    const fresh = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, [
      'encrypt',
      'decrypt',
    ])
    return this.database.transaction('readwrite', (store) => {
      const stored: IDBRequest<CryptoKey | undefined> = store('keys').get(sealingKeyName)
      stored.onsuccess = () => {
        if (!stored.result) store('keys').put(fresh, sealingKeyName)
      }
      return () => stored.result ?? fresh
    })
  }
}

/** The encryption includes the value's name, so that a value that was moved to another name cannot be decrypted. */
function cipher(key: string, nonce: Uint8Array<ArrayBuffer>): AesGcmParams {
  return { name: 'AES-GCM', iv: nonce, additionalData: new TextEncoder().encode(key) }
}

async function seal(sealingKey: CryptoKey, key: string, text: string): Promise<SealedValue> {
  const nonce = crypto.getRandomValues(new Uint8Array(12))
  const bytes = new TextEncoder().encode(text)
  return { nonce, box: await crypto.subtle.encrypt(cipher(key, nonce), sealingKey, bytes) }
}

async function open(
  sealingKey: CryptoKey | undefined,
  key: string,
  { nonce, box }: SealedValue,
): Promise<string | SecureStorageError> {
  try {
    if (!sealingKey) throw new Error('The sealing key is gone.')
    const bytes = await crypto.subtle.decrypt(cipher(key, nonce), sealingKey, box)
    return new TextDecoder('utf-8', { ignoreBOM: true }).decode(bytes)
  } catch (error) {
    return new SecureStorageError('unreadable', `The value of "${key}" cannot be opened.`, error)
  }
}

async function reporting<T>(work: () => Promise<T>): Promise<T> {
  try {
    return await work()
  } catch (error) {
    if (error instanceof SecureStorageError) throw error
    const full = error instanceof DOMException && error.name === 'QuotaExceededError'
    const reason: SecureStorageFault = full ? 'no_space' : 'failed'
    throw new SecureStorageError(reason, 'The secure storage did not answer.', error)
  }
}
