import { Subject } from 'rxjs'

export interface ProfileMark {
  readonly userId: string
  /** Whether the element also shows the user's name in a workspace. */
  readonly showWorkspaceName: boolean
}

/** Knows which of the marked profiles are not scrolled out of sight. Those on a hidden tab can be among them. */
export class VisibleProfiles {
  private readonly marks = new Map<Element, ProfileMark>()
  private readonly onScreen = new Set<ProfileMark>()
  private readonly observer = new IntersectionObserver((entries) => this.see(entries))

  readonly changes = new Subject<void>()

  /** Returns a function that removes the mark. */
  mark(element: Element, mark: ProfileMark): () => void {
    this.marks.set(element, mark)
    this.observer.observe(element)
    return () => {
      this.observer.unobserve(element)
      this.marks.delete(element)
      if (this.onScreen.delete(mark)) this.changes.next()
    }
  }

  userIds(): Set<string> {
    return new Set([...this.onScreen].map(({ userId }) => userId))
  }

  userIdsWithWorkspaceNames(): Set<string> {
    return new Set([...this.onScreen].filter((mark) => mark.showWorkspaceName).map(({ userId }) => userId))
  }

  private see(entries: readonly IntersectionObserverEntry[]): void {
    for (const { target, intersectionRect } of entries) {
      const mark = this.marks.get(target)
      if (!mark) continue
      // An element that only touches the edge of the screen is reported as well, but has no area on it.
      if (intersectionRect.width > 0 && intersectionRect.height > 0) this.onScreen.add(mark)
      else this.onScreen.delete(mark)
    }
    this.changes.next()
  }
}
