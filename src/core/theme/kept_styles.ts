/** Stands alone, so that the page's entry can use it before the view library has come. */
const key = 'kept_styles'

/** This module is in the entry's file, which has another name in every version of the application. */
const version = import.meta.url

interface KeptStyles {
  readonly version: string
  /** By which the view library finds them again: their direction and the name of each. */
  readonly names: string
  readonly rules: string
}

/**
 * The styles of the last start's first picture with somebody signed in: making them anew takes as long as a quarter of
 * the views themselves.
 */
export function findKeptStyles(): KeptStyles | null {
  try {
    const kept: KeptStyles | null = JSON.parse(localStorage.getItem(key) ?? 'null')
    return kept?.version === version ? kept : null
  } catch {
    return null
  }
}

/** Before the view library comes, which then finds them. */
export function restoreStyles({ names, rules }: KeptStyles): void {
  const sheet = document.createElement('style')
  sheet.dataset.emotion = names
  sheet.textContent = rules
  document.head.append(sheet)
}

export function storeStyles(names: string, rules: string): void {
  const kept: KeptStyles = { version, names, rules }
  try {
    localStorage.setItem(key, JSON.stringify(kept))
  } catch {
    // Without room for them, the next start makes them again.
  }
}
