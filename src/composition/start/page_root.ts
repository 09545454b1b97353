import type { ReactNode } from 'react'
import { createRoot, hydrateRoot, type Root } from 'react-dom/client'
import { keepEarlyText } from '@/presentation/features/account/widgets/early_text'

/** Renders all views into the page's container, which may already hold the first screen that the build has rendered. */
export class PageRoot {
  private root: Root | undefined
  private hasEnded = false

  constructor(
    private readonly container: Element,
    private readonly isDrawn: boolean,
  ) {}

  /** Replaces whatever the page shows. */
  show(view: ReactNode): void {
    if (this.hasEnded) return
    if (!this.root) this.endDrawing()
    this.root ??= createRoot(this.container)
    this.root.render(view)
  }

  /** Shows the view for good: later calls of `show` change nothing. */
  end(view: ReactNode): void {
    this.show(view)
    this.hasEnded = true
  }

  /** Hydrates the prerendered first screen, and keeps the text typed into it. Without one, it just shows the view. */
  hydrate(view: ReactNode): void {
    if (this.root || !this.isDrawn) {
      this.show(view)
      return
    }
    this.endDrawing()
    // A translator or a password manager may have changed the page. React then renders it anew, which is no error.
    this.root = hydrateRoot(this.container, view, { onRecoverableError: () => {} })
  }

  private endDrawing(): void {
    // The element that the page shows while the application is loading.
    document.getElementById('waiting')?.remove()
    keepEarlyText(this.container)
  }
}
