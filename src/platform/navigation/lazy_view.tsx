import { type ReactNode, Suspense, use, useState } from 'react'

/**
 * Views whose code comes with the first of them that is shown:
 * `const show = lazyViews(() => import('./pages'))`, then `show((pages) => <pages.Profile />)`.
 */
export function lazyViews<M>(load: () => Promise<M>): (build: (module: M) => ReactNode) => ReactNode {
  let module: Promise<M> | null = null
  const loadOnce = () => {
    module ??= load().catch((error: unknown) => {
      // Perhaps the network was away: the next view tries again.
      module = null
      throw error
    })
    return module
  }
  return (build) => <LazyView load={loadOnce} build={build} />
}

function LazyView<M>({ load, build }: { load: () => Promise<M>; build: (module: M) => ReactNode }) {
  // Held outside of what waits for it: that starts anew with each attempt, and would load for ever.
  const [module] = useState(load)
  return (
    <Suspense fallback={null}>
      <Loaded module={module} build={build} />
    </Suspense>
  )
}

function Loaded<M>({ module, build }: { module: Promise<M>; build: (module: M) => ReactNode }) {
  return build(use(module))
}
