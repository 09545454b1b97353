import { type ReactNode, Suspense, use } from 'react'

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
  return (build) => (
    <Suspense fallback={null}>
      <Loaded load={loadOnce} build={build} />
    </Suspense>
  )
}

function Loaded<M>({ load, build }: { load: () => Promise<M>; build: (module: M) => ReactNode }) {
  return build(use(load()))
}
