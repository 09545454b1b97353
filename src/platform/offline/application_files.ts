const cacheName = 'application-files'

/** With this message a page asks the waiting version to take over at once. */
export const takeOver = 'take over'

/**
 * The files of one version of the application, kept on the phone. They are stored under their content's digest:
 * versions share what they have in common, and none touches the files of another.
 */
export class ApplicationFiles {
  constructor(
    private readonly origin: string,
    /** The path of every file, small ones first, with its digest in the form of the `integrity` attribute. */
    private readonly digests: Readonly<Record<string, string>>,
    /** The paths of those that few phones need: they are stored with their first use. */
    private readonly rare: readonly string[],
  ) {}

  /**
   * Fails unless every file is there as it was built: half a deployment must not become a version. What has come by
   * then stays, and the next attempt goes on from there.
   */
  async store(): Promise<void> {
    const cache = await caches.open(cacheName)
    const stored = new Set((await cache.keys()).map(({ url }) => url))
    const missing = Object.entries(this.digests)
      .map(([path, digest]) => ({ path, digest, key: this.keyOf(path, digest) }))
      .filter(({ path, key }) => !this.rare.includes(path) && !stored.has(key))
    // All at once is fastest, so whoever is new gets them that way. But where every visit is short, no large file is
    // complete in time beside others: what follows, another attempt or a new version, ends with one at a time.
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

  /** The answer to a request for one of the files; undefined when it asks for anything else. */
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
    // The browser may have cleared the store behind our back.
    if (!this.rare.includes(path)) return fetch(request)
    const loaded = await load(path, digest)
    // Where there is no room for it, it is loaded each time.
    await cache.put(key, loaded.clone()).catch(() => {})
    return loaded
  }

  /** Names from the build tell the content already. Chromium compiles what is stored under its own address only. */
  private keyOf(path: string, digest: string): string {
    const address = `${this.origin}${path}`
    return path.startsWith('/assets/') ? address : `${address}?${encodeURIComponent(digest)}`
  }
}

/** The file as it was built, or an error. */
async function load(path: string, integrity: string): Promise<Response> {
  const response = await fetch(path, { integrity, cache: 'no-cache' })
  if (!response.ok) throw new Error(`${path} was answered with status ${response.status}`)
  return response
}
