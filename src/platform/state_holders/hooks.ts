import { useEffect, useRef, useState } from 'react'
import { useLatest } from '@/platform/streams/use_latest'
import type { Cubit } from './cubit'

/**
 * Creates a state holder when the view is first rendered, and closes it when the view is unmounted. If the holder
 * belongs to something that can change meanwhile, such as an account, pass its id as `subject`: each new subject gets a
 * new holder.
 */
export function useOwned<B extends Pick<Cubit<unknown, unknown>, 'close' | 'isClosed'>>(
  create: () => B,
  subject = '',
): B {
  const [owned, setOwned] = useState(() => ({ holder: create(), subject }))
  const latest = useRef(create)
  latest.current = create
  let { holder } = owned
  if (owned.subject !== subject) {
    holder = create()
    setOwned({ holder, subject })
  }
  useEffect(() => {
    // React may end and restart the effects of a view that stays mounted. The closed holder has to be replaced then.
    if (holder.isClosed) {
      setOwned({ holder: latest.current(), subject })
      return
    }
    return () => holder.close()
  }, [holder, subject])
  return holder
}

type StateHolder<S> = Pick<Cubit<S, unknown>, 'state' | 'stream'>

/** The holder's state, or the part of it that `select` picks; the view renders again only when that changes. */
export function useCubitState<S>(holder: StateHolder<S>): S
export function useCubitState<S, P>(holder: StateHolder<S>, select: (state: S) => P): P
export function useCubitState<S, P>(holder: StateHolder<S>, select?: (state: S) => P): S | P {
  return useLatest(holder.stream, () => (select ? select(holder.state) : holder.state))
}

/** Calls `react` once for each effect of the holder: the place for snack bars and navigation. */
export function useEffects<Effect>(
  holder: Pick<Cubit<unknown, Effect>, 'effects'>,
  react: (effect: Effect) => void,
): void {
  const latest = useRef(react)
  latest.current = react
  useEffect(() => {
    const subscription = holder.effects.subscribe((effect) => latest.current(effect))
    return () => subscription.unsubscribe()
  }, [holder])
}

/** Calls `react` for each new state, with the previous one, for reactions that depend on how the state has changed. */
export function useEmissions<S>(holder: StateHolder<S>, react: (next: S, previous: S) => void): void {
  const latest = useRef(react)
  latest.current = react
  useEffect(() => {
    let previous = holder.state
    const subscription = holder.stream.subscribe((next) => {
      const before = previous
      previous = next
      latest.current(next, before)
    })
    return () => subscription.unsubscribe()
  }, [holder])
}
