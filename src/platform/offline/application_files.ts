const cacheName = 'application-files'

/** With this message a page asks the waiting version to take over at once. */
export const takeOver = 'take over'

/**
 * The files of one version of the application, kept on the phone. They are stored under their content's digest:
 * versions share what they have in common, and none touches the files of another.
 */
export class ApplicationFiles {
  /** `digests` has the path of every file with its digest, in the form of the `integrity` attribute. */
  constructor(
    private readonly origin: string,
    private readonly digests: Readonly<Record<string, string>>,
  ) {}

  /** Fails unless every file is there as it was built: half a deployment must not become a version. */
  async store(): Promise<void> {
    const cache = await caches.open(cacheName)
    await Promise.all(
      Object.entries(this.digests).map(async ([path, integrity]) => {
        const key = this.keyOf(path, integrity)
        if (await cache.match(key)) return
        const response = await fetch(path, { integrity, cache: 'no-cache' })
        if (!response.ok) throw new Error(`${path} was answered with status ${response.status}`)
        await cache.put(key, response)
      }),
    )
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
    return this.read(this.keyOf(pathname, digest), request)
  }

  private async read(key: string, request: Request): Promise<Response> {
    const cache = await caches.open(cacheName)
    // The browser may have cleared the store behind our back.
    return (await cache.match(key)) ?? fetch(request)
  }

  private keyOf(path: string, digest: string): string {
    return `${this.origin}${path}?${encodeURIComponent(digest)}`
  }
}
