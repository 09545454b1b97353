import { type RefObject, useEffect, useRef } from 'react'

let names = 0

/** Gives a page, or what opens above it, the name that stands in it: the first heading or, without one, what it says. */
export function nameByContent(surface: HTMLElement | null): void {
  const name = surface?.querySelector(':is(h1, h2, h3):not(:scope [inert] *)') ?? surface?.querySelector('p')
  if (!surface || !name) return
  name.id ||= `name-${++names}`
  surface.setAttribute('aria-labelledby', name.id)
}

/** For what a page is called by, which may come late, or be made anew: `<h1 ref={namePage}>`. */
export const namePage = (heading: HTMLElement | null): void =>
  nameByContent(heading?.closest<HTMLElement>('.page-layer') ?? null)

/** The keyboard and the screen reader go where the eye goes: into a new page, and back to where they were. */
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
    // Without its code it has no name yet.
    if (page.firstChild) enter()
    else coming.observe(page, { childList: true })
    return () => coming.disconnect()
  }, [layer, covered, entering])
}

/** For what takes the focus with it when it goes, such as a step that is done: then the page in front has it. */
export function useFocusAfterwards(): void {
  // Whoever comes in its place may want it first.
  useEffect(() => () => queueMicrotask(regainFocus), [])
}

function regainFocus(): void {
  if (document.activeElement !== document.body) return
  // A page whose code is still on its way takes it by itself.
  document.querySelector<HTMLElement>('.page-layer:not([inert], :empty)')?.focus({ preventScroll: true })
}
