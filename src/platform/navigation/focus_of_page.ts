import { type RefObject, useEffect, useRef } from 'react'

let names = 0

/** Sets the accessible name of a page, dialog or sheet: its first heading or, without one, its first paragraph. */
export function nameByContent(surface: HTMLElement | null): void {
  const name = surface?.querySelector(':is(h1, h2, h3):not(:scope [inert] *)') ?? surface?.querySelector('p')
  if (!surface || !name) return
  name.id ||= `name-${++names}`
  surface.setAttribute('aria-labelledby', name.id)
}

/**
 * Sets the page's accessible name when its heading is rendered, which may be late or more than once:
 * `<h1 ref={namePage}>`.
 */
export const namePage = (heading: HTMLElement | null): void =>
  nameByContent(heading?.closest<HTMLElement>('.page-layer') ?? null)

/**
 * Moves the focus into a new page, and back to where it was when a page is uncovered, so that keyboards and screen
 * readers continue on the visible page.
 */
export function useFocusOfPage(
  layer: RefObject<HTMLElement | null>,
  covered: boolean,
  entering = false,
): void {
  const last = useRef<HTMLElement>(null)
  useEffect(() => {
    const remember = ({ target }: FocusEvent) => {
      if (target instanceof HTMLElement) last.current = target
    }
    const page = layer.current
    page?.addEventListener('focusin', remember)
    return () => page?.removeEventListener('focusin', remember)
  }, [layer])
  useEffect(() => {
    const page = layer.current
    if (!page || covered) return
    const enter = () => {
      coming.disconnect()
      if (entering) nameByContent(page)
      if (page.contains(document.activeElement)) return
      const target = last.current ?? (entering ? page : null)
      target?.focus({ preventScroll: true })
    }
    const coming = new MutationObserver(enter)
    // While its code is loading, a page is empty and has no name yet.
    if (page.firstChild) enter()
    else coming.observe(page, { childList: true })
    return () => coming.disconnect()
  }, [layer, covered, entering])
}

/** For views that can have the focus when they are unmounted, such as a finished step: the page in front gets it. */
export function useFocusAfterwards(): void {
  // Waits a moment, because the view that replaces this one may take the focus itself.
  useEffect(() => () => queueMicrotask(regainFocus), [])
}

function regainFocus(): void {
  if (document.activeElement !== document.body) return
  // An empty page is still loading its code, and takes the focus by itself afterwards.
  document.querySelector<HTMLElement>('.page-layer:not([inert], :empty)')?.focus({ preventScroll: true })
}
