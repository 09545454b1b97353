import { BehaviorSubject, type Observable } from 'rxjs'

export type HomeTab = 'home' | 'chats' | 'explore' | 'settings'

/** Which tab of the home page is on screen. Guides and opened notifications choose one, too. */
export class HomeTabs {
  private readonly chosen = new BehaviorSubject<{ accountId: string; tab: HomeTab } | null>(null)
  readonly changes: Observable<unknown> = this.chosen

  /** Each account begins at home. */
  of(accountId: string): HomeTab {
    const { value } = this.chosen
    return value?.accountId === accountId ? value.tab : 'home'
  }

  select(accountId: string, tab: HomeTab): void {
    this.chosen.next({ accountId, tab })
  }

  /** For an account that has left the screen: another one may have got its tab already. */
  forget(accountId: string): void {
    if (this.chosen.value?.accountId === accountId) this.chosen.next(null)
  }
}
