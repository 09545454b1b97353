import type { ReactNode } from 'react'
import { createRoot, hydrateRoot, type Root } from 'react-dom/client'

/** The place of all views in the page, which may hold the first screen already. */
export class PageRoot {
  private root: Root | undefined

  constructor(
    private readonly container: Element,
    private readonly isDrawn: boolean,
  ) {}

  /** In place of whatever stands there. */
  show(view: ReactNode): void {
    this.root ??= createRoot(this.container)
    this.root.render(view)
  }

  /** Lets the drawn first screen come alive, with what has been typed into it; without one, the view is shown. */
  hydrate(view: ReactNode): void {
    if (this.root || !this.isDrawn) this.show(view)
    else this.root = hydrateRoot(this.container, view)
  }
}
