const key = 'has_accounts'

/**
 * A browser in need of room deletes what a site has stored, all but these small texts. So one of them tells afterwards
 * that somebody was signed in here.
 */
export const accountsMark = {
  get isSet(): boolean {
    return localStorage.getItem(key) !== null
  },
  set(hasAccounts: boolean): void {
    try {
      if (hasAccounts) localStorage.setItem(key, 'yes')
      else localStorage.removeItem(key)
    } catch {
      // Without room for it, nobody is told.
    }
  },
}
