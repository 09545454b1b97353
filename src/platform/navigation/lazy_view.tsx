import { type ReactNode, useEffect, useState } from 'react'
import { onceDone } from '../promises/once_done'
import type { Lookup } from '../service_locator/service_locator'

type Build = (get: Lookup, ...route: unknown[]) => ReactNode
type Route<T> = T extends (get: Lookup, ...route: infer Values) => ReactNode
  ? (...route: Values) => ReactNode
  : never

/**
 * Makes views whose code is loaded when the first of them is shown: `const show = lazyViews(() => import('./pages'))`,
 * then `show((pages) => <pages.Profile />)`. `show.routes(get, 'buildProfile')` returns the module's functions of these
 * names with their first parameter `get` filled in, for callers that have no `get`. `preload` loads the code earlier.
 * `preloadWhenIdle` does so as soon as the browser is idle, and ignores a failure.
 */
export function lazyViews<M>(load: () => Promise<M>) {
  const module = new LazyModule(load)
  const show = (build: (module: M) => ReactNode): ReactNode => <LazyView module={module} build={build} />
  const routes = <Name extends keyof M>(get: Lookup, ...names: Name[]) =>
    Object.fromEntries(
      names.map((name) => [
        name,
        (...route: unknown[]) => show((loaded) => (loaded[name] as Build)(get, ...route)),
      ]),
    ) as { [N in Name]: Route<M[N]> }
  const preload = () => module.load()
  const preloadWhenIdle = () => void globalThis.requestIdleCallback?.(() => void preload().catch(() => {}))
  return Object.assign(show, { routes, preload, preloadWhenIdle })
}

class LazyModule<M> {
  loaded: M | undefined
  readonly load: () => Promise<void>

  constructor(start: () => Promise<M>) {
    this.load = onceDone(async () => {
      this.loaded = await start()
    })
  }
}

/** Does not use React's `Suspense`, which delays a view by a third of a second. */
function LazyView<M>({ module, build }: { module: LazyModule<M>; build: (module: M) => ReactNode }) {
  const [loaded, setLoaded] = useState(module.loaded)
  useEffect(() => {
    module.load().then(
      () => setLoaded(module.loaded),
      (error) =>
        // Thrown while rendering, so that the error boundary above offers another attempt.
        setLoaded(() => {
          throw error
        }),
    )
  }, [module])
  return loaded && build(loaded)
}
