import {
  createContext,
  type ReactNode,
  useCallback,
  useContext,
  useEffect,
  useLayoutEffect,
  useMemo,
  useState,
} from 'react'
import { BehaviorSubject, merge, of } from 'rxjs'
import { useLatest } from '@/platform/streams/use_latest'
import { NavigatorContext, useRoute } from './navigator_view'

/** Of each part of the page around a view, from the outside in, whether it is hidden. */
const PartsContext = createContext<readonly BehaviorSubject<boolean>[]>([])

/** A part of a page that lives on while it is hidden, such as a tab. */
export function HideablePart({ isHidden, children }: { isHidden: boolean; children: ReactNode }) {
  const around = useContext(PartsContext)
  const [hidden] = useState(() => new BehaviorSubject(isHidden))
  useLayoutEffect(() => hidden.next(isHidden), [hidden, isHidden])
  return <PartsContext value={useMemo(() => [...around, hidden], [around, hidden])}>{children}</PartsContext>
}

function useSight() {
  // What floats above all pages stands in none, and nothing covers it.
  const navigator = useContext(NavigatorContext)
  const route = useRoute()
  const parts = useContext(PartsContext)
  return useMemo(
    () => ({
      isCovered: () => navigator?.isCovered(route) === true || parts.some(({ value }) => value),
      /** Emits at once, too. */
      changes: merge(navigator?.routes$ ?? of(null), ...parts),
    }),
    [navigator, route, parts],
  )
}

/** Whether the view is out of sight: a page covers the one in which it stands, or its part of the page is hidden. */
export function useIsCovered(): boolean {
  const { changes, isCovered } = useSight()
  return useLatest(changes, isCovered)
}

/** To ask after a wait: what its user wanted to have opened from the view does not open once they have gone on. */
export function useHasStayed(): () => boolean {
  const navigator = useContext(NavigatorContext)
  const route = useRoute()
  const { isCovered } = useSight()
  return useCallback(
    () => !isCovered() && (route === null || navigator?.isOpen(route) === true),
    [isCovered, route, navigator],
  )
}

/**
 * Has something done as long as the view is in sight: `begin` returns the way to end it, and must stay the same
 * function. Costs no rendering, as `useIsCovered` would for each row of a list whenever a page opens.
 */
export function useWhileInSight(begin: () => () => void): void {
  const { changes, isCovered } = useSight()
  useEffect(() => {
    let end: (() => void) | null = null
    const subscription = changes.subscribe(() => {
      if (isCovered() === (end === null)) return
      end?.()
      end = end ? null : begin()
    })
    return () => {
      subscription.unsubscribe()
      end?.()
    }
  }, [changes, isCovered, begin])
}
