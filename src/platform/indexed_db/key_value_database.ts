/** An IndexedDB database of plain key-value stores, opened at its first use. */
export class KeyValueDatabase<Store extends string> {
  private opening: Promise<IDBDatabase> | undefined

  constructor(
    private readonly name: string,
    private readonly stores: readonly Store[],
  ) {}

  /**
   * Runs the body as a transaction: all of its changes are stored, or none. The body has to issue its requests
   * synchronously, because IndexedDB commits as soon as none is pending, and to return a function that reads their
   * results after the commit.
   */
  async transaction<T>(
    mode: 'readonly' | 'readwrite',
    body: (store: (name: Store) => IDBObjectStore) => () => T,
  ): Promise<T> {
    const database = await this.open()
    return new Promise((resolve, reject) => {
      const transaction = database.transaction([...this.stores], mode, { durability: 'strict' })
      transaction.onabort = () => reject(transaction.error)
      try {
        const result = body((name) => transaction.objectStore(name))
        transaction.oncomplete = () => resolve(result())
      } catch (error) {
        transaction.abort()
        reject(error)
      }
    })
  }

  private open(): Promise<IDBDatabase> {
    this.opening ??= new Promise<IDBDatabase>((resolve, reject) => {
      const request = indexedDB.open(this.name, 1)
      request.onupgradeneeded = () => {
        for (const store of this.stores) request.result.createObjectStore(store)
      }
      request.onerror = () => reject(request.error)
      request.onsuccess = () => {
        // The browser closes the database when the user clears the site's data. The next call then opens a new one.
        request.result.onclose = () => (this.opening = undefined)
        resolve(request.result)
      }
    }).catch((error) => {
      this.opening = undefined
      throw error
    })
    return this.opening
  }
}
