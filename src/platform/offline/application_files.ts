/** With this message a page asks the waiting version to take over at once. */
export const takeOver = 'take over'

/** Names from the build tell the content, so versions share these. */
const isNamedByContent = (path: string) => path.startsWith('/assets/')
const sharedCache = 'application-files'

/** What answers requests whose path is like this. */
export interface Route {
  readonly condition: { readonly urlPattern: URLPatternInit }
  readonly source: 'fetch-event' | { readonly cacheName: string }
}

/**
 * The files of one version of the application, kept on the phone under the addresses by which pages ask for them: only
 * then does Chromium keep their compiled code, and find them by the routes. No version touches the files of another
 * before it has taken over.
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

  /**
   * Fails unless every file is there as it was built: half a deployment must not become a version. Answers the routes by
   * which the browser finds the files of a start itself, and need not wait until the service worker runs.
   */
  async store(): Promise<readonly Route[]> {
    const needed = Object.entries(this.digests).filter(([path]) => !this.rare.includes(path))
    const stored = await Promise.all(
      needed.map(async ([path, digest]) => {
        const cache = await this.cacheOf(path)
        const known = await cache.match(path)
        if (known) return known
        const loaded = await load(path, digest)
        await cache.put(path, loaded)
        return loaded
      }),
    )
    // The browser overlooks what was stored for a request with other headers, and would ask the network for it.
    const isFound = ({ headers }: Response) => /^(accept-encoding)?$/i.test(headers.get('vary') ?? '')
    return stored.every(isFound) ? this.routes : []
  }

  async removeOthers(): Promise<void> {
    const shared = await caches.open(sharedCache)
    const isOwn = ({ url }: Request) => Object.hasOwn(this.digests, url.slice(this.origin.length))
    const others = (await shared.keys()).filter((request) => !isOwn(request))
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

  private get routes(): readonly Route[] {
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
