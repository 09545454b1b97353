import { isPressedByName } from './is_pressed_by_name'
import { reaction } from './pauses'

/** In pixels: so far from the first one the second tap of two comes down at most. */
const reach = 28
const nowhere = Number.NaN

let lastTap = { x: nowhere, y: nowhere, at: 0 }
let isCovered: (event: MouseEvent) => boolean = () => false
let timer: ReturnType<typeof setTimeout>

/** Notes where people tap, and keeps from the page what a cover has met. Returns the way to end this. */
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
  // Only taps have these two, so scrolling and holding begin at once. The first one would move the focus.
  addEventListener('mousedown', refuse, options)
  addEventListener('click', refuse, options)
  return () => ending.abort()
}

/** The phone's own "back" lies under no page. What it opens is expected all the same. */
export function noteBackKey(): void {
  lastTap = { x: nowhere, y: nowhere, at: performance.now() }
}

/**
 * What a tap has brought about comes to lie under the finger, or lays bare what lies there: for a moment, a second tap on
 * that place does nothing, while taps elsewhere count at once. A question that comes long after the last tap is expected
 * by no finger, wherever that is.
 */
export function coverFinger(pause = reaction, isQuestion = false): void {
  const { x, y, at } = lastTap
  const isLate = isQuestion && performance.now() - at > reaction
  isCovered = ({ clientX, clientY }) => isLate || Math.hypot(clientX - x, clientY - y) < reach
  // Journeys see by this when people would go on.
  document.body.dataset.taps = 'wait'
  clearTimeout(timer)
  timer = setTimeout(() => {
    isCovered = () => false
    delete document.body.dataset.taps
  }, pause)
}
