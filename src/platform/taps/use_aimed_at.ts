import { type RefCallback, useCallback, useRef } from 'react'
import { useWhileInSight } from '../navigation/in_sight'
import { reaction } from './pauses'

/**
 * For what a tap does for good: `<Button ref={useAimedAt(step)} onClick={pay}>` takes taps only once it has stood there
 * for a moment with the same `what`, such as its step or its place in a list. One that comes sooner was meant for what
 * stood there before. Given to an element, it holds for all that stands in it.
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
      // Some views hand over the same element each time they render.
      const { current: before } = standing
      if (!element || (before?.element === element && before.what === what)) return
      standing.current = { element, what }
      begin()
    },
    [what, begin],
  )
}

/**
 * For a while, taps pass an element by, and longer where they go on: whoever gives them has not seen it yet. Keyboards
 * and screen readers press what they have named, wherever it stands. Returns the way to end this sooner.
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
