import { type RefCallback, useCallback, useRef } from 'react'
import { useWhileInSight } from '../navigation/in_sight'
import { letTapsPass, reaction } from './let_taps_pass'

/**
 * For what a tap does for good: `<Button ref={useAimedAt(step)} onClick={pay}>` takes taps only once it has stood there
 * for a moment with the same `what`, such as its step or its place in a list. One that comes sooner was meant for what
 * stood there before. Given to an element, it holds for all that stands in it.
 */
export function useAimedAt(what?: unknown, pause = reaction): RefCallback<HTMLElement> {
  const standing = useRef<{ element: HTMLElement; what: unknown }>(undefined)
  const begin = useCallback(
    () => (standing.current ? letTapsPass(standing.current.element, pause) : () => {}),
    [pause],
  )
  useWhileInSight(begin)
  return useCallback(
    (element) => {
      // Some views hand over the same element each time they render.
      const { current: before } = standing
      if (!element || (before?.element === element && before.what === what)) return
      standing.current = { element, what }
      begin()
    },
    [what, begin],
  )
}
