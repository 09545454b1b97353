import { type RefCallback, useCallback } from 'react'
import { useInSight } from '../navigation/in_sight'
import { letTapsPass, reaction } from './let_taps_pass'

/**
 * For what a tap does for good: `<Button ref={useAimedAt(step)} onClick={pay}>` takes taps only once it has stood there
 * for a moment with the same `what`, such as its step or its place in a list. One that comes sooner was meant for what
 * stood there before. Given to an element, it holds for all that stands in it.
 */
export function useAimedAt(what?: unknown, pause = reaction): RefCallback<HTMLElement> {
  const whileInSight = useInSight()
  // biome-ignore lint/correctness/useExhaustiveDependencies: what is new begins to stand there
  return useCallback(
    (element) => (element ? whileInSight(() => letTapsPass(element, pause)) : undefined),
    [what, pause, whileInSight],
  )
}
