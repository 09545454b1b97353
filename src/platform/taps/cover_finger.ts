import { reaction, waitForRest } from './pauses'

/** In pixels: so far from the first one the second tap of two comes down at most. */
const reach = 28
const nowhere = Number.NaN

let lastTap = { x: nowhere, y: nowhere, at: 0 }
let cover: { meets: (event: MouseEvent) => boolean; rest: ReturnType<typeof waitForRest> } | null = null

/** Notes where people tap, and keeps from the page what a cover has met. Returns the way to end this. */
export function followFinger(): () => void {
  const ending = new AbortController()
  const options = { capture: true, signal: ending.signal }
  const note = ({ clientX: x, clientY: y }: PointerEvent) => {
    lastTap = { x, y, at: performance.now() }
  }
  const refuse = (event: MouseEvent) => {
    // Keyboards and screen readers press what they have named, wherever it stands.
    if (event.detail === 0 || !cover?.meets(event)) return
    event.preventDefault()
    event.stopPropagation()
    cover.rest.again()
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
  const meets = ({ clientX, clientY }: MouseEvent) => isLate || Math.hypot(clientX - x, clientY - y) < reach
  const uncover = () => {
    cover = null
    delete document.body.dataset.taps
  }
  cover?.rest.stop()
  cover = { meets, rest: waitForRest(pause, uncover) }
  // Journeys see by this when people would go on.
  document.body.dataset.taps = 'wait'
}
