import type { ReactNode } from 'react'
import { createRoot, hydrateRoot, type Root } from 'react-dom/client'
import { keepEarlyText } from '@/presentation/features/account/widgets/early_text'

/** The place of all views in the page, which may hold the first screen already. */
export class PageRoot {
  private root: Root | undefined
  private hasEnded = false

  constructor(
    private readonly container: Element,
    private readonly isDrawn: boolean,
  ) {}

  /** In place of whatever stands there. */
  show(view: ReactNode): void {
    if (this.hasEnded) return
    if (!this.root) this.endDrawing()
    this.root ??= createRoot(this.container)
    this.root.render(view)
  }

  /** The same, and nothing takes its place any more. */
  end(view: ReactNode): void {
    this.show(view)
    this.hasEnded = true
  }

  /** Lets the drawn first screen come alive, with what has been typed into it; without one, the view is shown. */
  hydrate(view: ReactNode): void {
    if (this.root || !this.isDrawn) {
      this.show(view)
      return
    }
    this.endDrawing()
    // A translator or a password manager may have changed the page; it is then made anew.
    this.root = hydrateRoot(this.container, view, { onRecoverableError: () => {} })
  }

  private endDrawing(): void {
    // The page shows it while the application is on its way.
    document.getElementById('waiting')?.remove()
    keepEarlyText(this.container)
  }
}
