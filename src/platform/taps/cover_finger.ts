import { isPressedByName } from './is_pressed_by_name'
import { reaction } from './pauses'

/** The greatest distance between the two taps of a double tap, in pixels. */
const reach = 28
const nowhere = Number.NaN

let lastTap = { x: nowhere, y: nowhere, at: 0 }
let isCovered: (event: MouseEvent) => boolean = () => false
let timer: ReturnType<typeof setTimeout>

/** Remembers the last tap, and blocks taps as `coverFinger` has asked for. Returns a function that ends both. */
export function followFinger(): () => void {
  const ending = new AbortController()
  const options = { capture: true, signal: ending.signal }
  const note = ({ clientX: x, clientY: y }: PointerEvent) => {
    lastTap = { x, y, at: performance.now() }
  }
  const refuse = (event: MouseEvent) => {
    if (isPressedByName(event) || !isCovered(event)) return
    event.preventDefault()
    event.stopPropagation()
  }
  addEventListener('pointerup', note, options)
  // Only taps cause these two events, so scrolling and long presses still work. "mousedown" would move the focus.
  addEventListener('mousedown', refuse, options)
  addEventListener('click', refuse, options)
  return () => ending.abort()
}

/** Counts the phone's back key as a tap without a place, so that a question opened by "back" takes taps at once. */
export function noteBackKey(): void {
  lastTap = { x: nowhere, y: nowhere, at: performance.now() }
}

/**
 * Call this when something has appeared or disappeared after a tap. For a moment, a second tap at the same place does
 * nothing, because it was not meant for what is there now; taps elsewhere work at once. If a question opens long after
 * the last tap, nobody expects it, so taps at any place do nothing for that moment.
 */
export function coverFinger(pause = reaction, isQuestion = false): void {
  const { x, y, at } = lastTap
  const isLate = isQuestion && performance.now() - at > reaction
  isCovered = ({ clientX, clientY }) => isLate || Math.hypot(clientX - x, clientY - y) < reach
  // The journey tests tap only after this mark is gone, like people who look first.
  document.body.dataset.taps = 'wait'
  clearTimeout(timer)
  timer = setTimeout(() => {
    isCovered = () => false
    delete document.body.dataset.taps
  }, pause)
}
