/** With this message a page asks the waiting version to take over at once. */
export const takeOver = 'take over'

/** Names from the build tell the content, so versions share these. */
const isNamedByContent = (path: string) => path.startsWith('/assets/')
const sharedCache = 'application-files'

/** What answers requests whose path is like this. */
interface Route {
  readonly condition: { readonly urlPattern: URLPatternInit }
  readonly source: 'fetch-event' | { readonly cacheName: string }
}

/**
 * The files of one version of the application, kept on the phone. All have their own address there: Chromium compiles
 * no others, and finds no others by `routes`. No version touches the files of another.
 */
export class ApplicationFiles {
  private readonly ownCache: string

  constructor(
    private readonly origin: string,
    version: string,
    /** The path of every file with its digest, in the form of the `integrity` attribute. */
    private readonly digests: Readonly<Record<string, string>>,
    /** The paths of those that few phones need: they are stored with their first use. */
    private readonly rare: readonly string[],
  ) {
    this.ownCache = `${sharedCache} ${version}`
  }

  /** With these the browser reads the files of a start itself, and need not wait until the service worker runs. */
  get routes(): readonly Route[] {
    const route = (pathname: string, source: Route['source']): Route => ({
      condition: { urlPattern: { pathname, search: '', baseURL: this.origin } },
      source,
    })
    return [
      ...this.rare.map((path) => route(path, 'fetch-event')),
      route('/assets/*', { cacheName: sharedCache }),
      route('/', { cacheName: this.ownCache }),
    ]
  }

  /** Fails unless every file is there as it was built: half a deployment must not become a version. */
  async store(): Promise<void> {
    const needed = Object.entries(this.digests).filter(([path]) => !this.rare.includes(path))
    await Promise.all(
      needed.map(async ([path, digest]) => {
        const cache = await this.cacheOf(path)
        if (!(await cache.match(path))) await cache.put(path, await load(path, digest))
      }),
    )
  }

  async removeOthers(): Promise<void> {
    const shared = await caches.open(sharedCache)
    const others = (await shared.keys()).filter(
      ({ url }) => !Object.hasOwn(this.digests, new URL(url).pathname),
    )
    const otherCaches = (await caches.keys()).filter((name) => name !== sharedCache && name !== this.ownCache)
    await Promise.all([
      ...others.map((request) => shared.delete(request)),
      ...otherCaches.map((name) => caches.delete(name)),
    ])
  }

  /** The answer to a request for one of the files; undefined when it asks for anything else. */
  answer(request: Request): Promise<Response> | undefined {
    const { origin, pathname } = new URL(request.url)
    const digest = Object.hasOwn(this.digests, pathname) ? this.digests[pathname] : undefined
    if (request.method !== 'GET' || origin !== this.origin || digest === undefined) return undefined
    return this.read(pathname, digest, request)
  }

  private async read(path: string, digest: string, request: Request): Promise<Response> {
    const cache = await this.cacheOf(path)
    const stored = await cache.match(path)
    if (stored) return stored
    // The browser may have cleared the store behind our back.
    if (!this.rare.includes(path)) return fetch(request)
    const loaded = await load(path, digest)
    // Where there is no room for it, it is loaded each time.
    await cache.put(path, loaded.clone()).catch(() => {})
    return loaded
  }

  private cacheOf(path: string): Promise<Cache> {
    return caches.open(isNamedByContent(path) ? sharedCache : this.ownCache)
  }
}

/** The file as it was built, or an error. */
async function load(path: string, integrity: string): Promise<Response> {
  const response = await fetch(path, { integrity, cache: 'no-cache' })
  if (!response.ok) throw new Error(`${path} was answered with status ${response.status}`)
  return response
}
