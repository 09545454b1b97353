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

/** For each `HideablePart` around a view, from the outermost to the innermost: whether it is hidden. */
const PartsContext = createContext<readonly BehaviorSubject<boolean>[]>([])

/** A part of a page that lives on while it is hidden, such as a tab. */
export function HideablePart({ isHidden, children }: { isHidden: boolean; children: ReactNode }) {
  const around = useContext(PartsContext)
  const [hidden] = useState(() => new BehaviorSubject(isHidden))
  useLayoutEffect(() => hidden.next(isHidden), [hidden, isHidden])
  return <PartsContext value={useMemo(() => [...around, hidden], [around, hidden])}>{children}</PartsContext>
}

function useSight() {
  // A view that floats above all pages is outside of the navigator, and nothing covers it.
  const navigator = useContext(NavigatorContext)
  const route = useRoute()
  const parts = useContext(PartsContext)
  return useMemo(
    () => ({
      isCovered: () => navigator?.isCovered(route) === true || parts.some(({ value }) => value),
      /** Emits when `isCovered` may have changed, and on subscription. */
      changes: merge(navigator?.routes$ ?? of(null), ...parts),
    }),
    [navigator, route, parts],
  )
}

/** Whether the user cannot see the view, because another page covers its page or its part of the page is hidden. */
export function useIsCovered(): boolean {
  const { changes, isCovered } = useSight()
  return useLatest(changes, isCovered)
}

/**
 * Returns a function that tells after an await whether the user is still on the view's page and, if it has tabs, on the
 * view's tab. If not, a dialog or page that they asked for here should not open any more.
 */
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
 * Calls `begin` when the view comes into sight, and the function that `begin` returned when the view is covered or
 * unmounted. `begin` has to stay the same function. Does not render the view again, as `useIsCovered` would do with
 * each row of a list whenever a page opens.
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
