import { Subject } from 'rxjs'

export interface ProfileMark {
  readonly userId: string
  /** It shows the name that the user has in a workspace. */
  readonly showWorkspaceName: boolean
}

/** Which of the marked profiles are on screen: not scrolled out of sight, not in a hidden tab. */
export class VisibleProfiles {
  private readonly marks = new Map<Element, ProfileMark>()
  private readonly onScreen = new Set<ProfileMark>()
  private readonly observer = new IntersectionObserver((entries) => this.see(entries))

  readonly changes = new Subject<void>()

  /** Returns the way to end it. */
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
      // One that only touches the edge of the screen has no area on it.
      if (intersectionRect.width > 0 && intersectionRect.height > 0) this.onScreen.add(mark)
      else this.onScreen.delete(mark)
    }
    this.changes.next()
  }
}
