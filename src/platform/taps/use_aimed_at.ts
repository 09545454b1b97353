import { type RefCallback, useCallback, useRef } from 'react'
import { useWhileInSight } from '../navigation/in_sight'
import { reaction } from './pauses'

/**
 * For buttons with an action that cannot be undone, for example: `<Button ref={useAimedAt(step)} onClick={pay}>` takes
 * taps only after it has been visible for a moment with the same `what`, such as a step or a place in a list. An
 * earlier tap was meant for what was there before. On a container, this applies to everything in it.
 */
export function useAimedAt(what?: unknown, pause = reaction): RefCallback<HTMLElement> {
  const standing = useRef<{ element: HTMLElement; what: unknown }>(undefined)
  const end = useRef(() => {})
  const begin = useCallback(() => {
    end.current()
    if (standing.current) end.current = letTapsPass(standing.current.element, pause)
    return () => end.current()
  }, [pause])
  useWhileInSight(begin)
  return useCallback(
    (element) => {
      // Some components pass the same element to this ref each time they render.
      const { current: before } = standing
      if (!element || (before?.element === element && before.what === what)) return
      standing.current = { element, what }
      begin()
    },
    [what, begin],
  )
}

/**
 * Makes an element ignore taps for `pause` milliseconds. Taps in that time extend it, to three times `pause` at most,
 * because the user has not seen the element yet. Keyboards and screen readers still work: they choose an element by its
 * name, not by its place. Returns a function that ends this sooner.
 */
function letTapsPass(element: HTMLElement, pause: number): () => void {
  const { parentElement: behind } = element
  const latest = performance.now() + 3 * pause
  let timer: ReturnType<typeof setTimeout>
  const wait = () => {
    clearTimeout(timer)
    timer = setTimeout(end, Math.min(pause, latest - performance.now()))
  }
  const hear = ({ target }: Event) => {
    if (target === behind) wait()
  }
  const end = () => {
    clearTimeout(timer)
    behind?.removeEventListener('pointerup', hear)
    element.style.removeProperty('pointer-events')
  }
  behind?.addEventListener('pointerup', hear)
  element.style.pointerEvents = 'none'
  wait()
  return end
}
