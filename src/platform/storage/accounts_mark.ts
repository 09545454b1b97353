const key = 'has_accounts'

/**
 * Remembers in `localStorage` whether anybody is signed in here. If the browser runs out of space, it may delete
 * everything else that the site has stored, and only this mark tells that there were accounts.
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
      // On a full disk there is no mark, so users are not told if the browser deletes their data.
    }
  },
}
