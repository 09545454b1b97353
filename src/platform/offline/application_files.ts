const cacheName = 'application-files'

/** With this message a page asks the waiting version to take over at once. */
export const takeOver = 'take over'

/**
 * The files of one version of the application, stored on the phone by the digest of their content. So versions share
 * equal files, and none overwrites the files of another.
 */
export class ApplicationFiles {
  constructor(
    private readonly origin: string,
    /** The path of every file, small ones first, with its digest in the form of the `integrity` attribute. */
    private readonly digests: Readonly<Record<string, string>>,
    /** The paths of files that few phones need. They are stored when they are first used. */
    private readonly rare: readonly string[],
  ) {}

  /**
   * Downloads and stores all files except the rare ones. Rejects if a file is missing or differs from the one that was
   * built, because an incomplete deployment must not become a version. Files that have been stored by then stay, and
   * the next attempt continues from there.
   */
  async store(): Promise<void> {
    const cache = await caches.open(cacheName)
    const stored = new Set((await cache.keys()).map(({ url }) => url))
    const missing = Object.entries(this.digests)
      .map(([path, digest]) => ({ path, digest, key: this.keyOf(path, digest) }))
      .filter(({ path, key }) => !this.rare.includes(path) && !stored.has(key))
    // New users get all files in parallel, which is the fastest way. But if every visit is short, large files never
    // finish in parallel. So a later attempt or a new version loads smaller and smaller groups, and the last files one
    // at a time.
    const parts = stored.size === 0 ? 1 : 5
    while (missing.length > 0) {
      const next = missing.splice(0, Math.ceil(missing.length / parts))
      await Promise.all(next.map(async ({ path, digest, key }) => cache.put(key, await load(path, digest))))
    }
  }

  async removeOthers(): Promise<void> {
    const cache = await caches.open(cacheName)
    const own = new Set(Object.entries(this.digests).map(([path, digest]) => this.keyOf(path, digest)))
    const others = (await cache.keys()).filter((request) => !own.has(request.url))
    await Promise.all(others.map((request) => cache.delete(request)))
  }

  /** Returns the answer to a request for one of the files; undefined if the request is for anything else. */
  answer(request: Request): Promise<Response> | undefined {
    const { origin, pathname } = new URL(request.url)
    const digest = Object.hasOwn(this.digests, pathname) ? this.digests[pathname] : undefined
    if (request.method !== 'GET' || origin !== this.origin || digest === undefined) return undefined
    return this.read(pathname, digest, request)
  }

  private async read(path: string, digest: string, request: Request): Promise<Response> {
    const cache = await caches.open(cacheName)
    const key = this.keyOf(path, digest)
    const stored = await cache.match(key)
    if (stored) return stored
    // The browser may have deleted the stored file, so it is requested from the server.
    if (!this.rare.includes(path)) return fetch(request)
    const loaded = await load(path, digest)
    // If the disk is full, the file is not stored and has to be loaded each time.
    await cache.put(key, loaded.clone()).catch(() => {})
    return loaded
  }

  /**
   * Returns the key under which a file is stored: its address, with the digest unless the name contains a hash already.
   * Chromium keeps compiled code only for scripts that are stored under their own address.
   */
  private keyOf(path: string, digest: string): string {
    const address = `${this.origin}${path}`
    return path.startsWith('/assets/') ? address : `${address}?${encodeURIComponent(digest)}`
  }
}

/** Downloads a file. Rejects if its content is not the one that was built. */
async function load(path: string, integrity: string): Promise<Response> {
  const response = await fetch(path, { integrity, cache: 'no-cache' })
  if (!response.ok) throw new Error(`${path} was answered with status ${response.status}`)
  return response
}
