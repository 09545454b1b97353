import { BehaviorSubject, type Observable } from 'rxjs'

export type HomeTab = 'home' | 'chats' | 'explore' | 'settings'

/** Knows which tab of the home page is selected. Guides and opened notifications can select one, too. */
export class HomeTabs {
  private readonly chosen = new BehaviorSubject<{ accountId: string; tab: HomeTab } | null>(null)
  readonly changes: Observable<unknown> = this.chosen

  /** Returns the selected tab. Each account begins with `home`. */
  of(accountId: string): HomeTab {
    const { value } = this.chosen
    return value?.accountId === accountId ? value.tab : 'home'
  }

  select(accountId: string, tab: HomeTab): void {
    this.chosen.next({ accountId, tab })
  }

  /** Called when an account's home page closes. Does nothing if a tab was selected for another account meanwhile. */
  forget(accountId: string): void {
    if (this.chosen.value?.accountId === accountId) this.chosen.next(null)
  }
}
