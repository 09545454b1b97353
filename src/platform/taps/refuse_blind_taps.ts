/** In milliseconds: nobody sees something new and presses it sooner. */
export const reaction = 400
/** In pixels: so far apart a finger that taps twice comes down at most. */
export const reach = 30

const controls = 'a, button, input, select, textarea, [role][tabindex]'

/** What a tap there presses; null where there is nothing to press. */
function controlAt(place: EventTarget | null): Element | null {
  if (!(place instanceof Element)) return null
  return place.closest('label')?.control ?? place.closest(controls)
}

/**
 * What a control does, by its words; numbers among them may count the taps. Where the words do not tell, `data-tap` does:
 * the same for "play" and "pause", another one for each step, or for each row that something final happens to.
 */
function meaningOf(control: Element | null): string {
  const words = control?.ariaLabel ?? control?.textContent ?? ''
  return control?.getAttribute('data-tap') ?? words.replace(/\P{L}/gu, '')
}

/**
 * The second tap of a double tap was meant for what the first one has met: it does nothing when something that does
 * something else has come to that place. Returns the way to end this.
 */
export function refuseBlindTaps(): () => void {
  let first = { control: null as Element | null, meaning: '', x: 0, y: 0 }
  /** When the last tap came, or when its button changed: that can wait for an answer. */
  let lastAt = Number.NEGATIVE_INFINITY
  let meaning = ''
  const changes = new MutationObserver(() => {
    const before = meaning
    meaning = meaningOf(first.control)
    if (meaning !== before) lastAt = performance.now()
  })
  const isFirst = (place: EventTarget | null) => meaningOf(controlAt(place)) === first.meaning
  const isBlind = ({ target, clientX, clientY, timeStamp }: MouseEvent) =>
    timeStamp - lastAt < reaction &&
    Math.hypot(clientX - first.x, clientY - first.y) < reach &&
    // Whatever stands beside the first one was there before.
    !isFirst(target) &&
    !isFirst(document.elementFromPoint(first.x, first.y))
  /** Whoever has typed since the first tap means another one. */
  const forget = ({ isTrusted }: Event) => {
    if (isTrusted) lastAt = Number.NEGATIVE_INFINITY
  }
  const hear = (event: MouseEvent) => {
    const { target, detail, clientX: x, clientY: y } = event
    // Keyboards and screen readers press what they have named, wherever it stands.
    if (detail === 0) return
    if (isBlind(event)) {
      event.preventDefault()
      event.stopImmediatePropagation()
      return
    }
    // A busy page hears of a tap late, and shows even later what that has brought.
    lastAt = performance.now()
    const control = controlAt(target)
    meaning = meaningOf(control)
    first = { control, meaning, x, y }
    changes.disconnect()
    if (!control) return
    const attributeFilter = ['aria-label', 'data-tap']
    changes.observe(control, { subtree: true, childList: true, characterData: true, attributeFilter })
  }
  addEventListener('input', forget, true)
  addEventListener('click', hear, true)
  return () => {
    changes.disconnect()
    removeEventListener('input', forget, true)
    removeEventListener('click', hear, true)
  }
}
