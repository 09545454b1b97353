import { type ReactNode, Suspense, use } from 'react'

const loaded = new Map<() => Promise<unknown>, Promise<unknown>>()

/** Each module once; a load that failed is tried again the next time. */
function loadOnce<M>(load: () => Promise<M>): Promise<M> {
  const known = loaded.get(load)
  if (known) return known as Promise<M>
  const loading = load()
  loaded.set(load, loading)
  loading.catch(() => loaded.delete(load))
  return loading
}

interface LazyViewProps<M> {
  /** Must be one function for all uses of a module: its identity is the key. */
  load: () => Promise<M>
  build: (module: M) => ReactNode
}

/** A page whose code comes with its first showing. */
export function LazyView<M>({ load, build }: LazyViewProps<M>) {
  return (
    <Suspense fallback={null}>
      <Loaded load={load} build={build} />
    </Suspense>
  )
}

function Loaded<M>({ load, build }: LazyViewProps<M>) {
  return build(use(loadOnce(load)))
}
