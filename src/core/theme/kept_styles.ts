/** This module imports nothing, so that the page's entry can use it before the view library has loaded. */
const key = 'kept_styles'

/** The URL of the entry's file, which contains this module. Its name differs in every version of the application. */
const version = import.meta.url

interface KeptStyles {
  readonly version: string
  /** The direction and the names of the styles, by which the view library recognises them. */
  readonly names: string
  readonly rules: string
}

/**
 * Returns the styles that were generated for the first screen of an earlier start with a signed-in user; null if there
 * are none of this version. Generating them would take a quarter as long as rendering the views.
 */
export function findKeptStyles(): KeptStyles | null {
  try {
    const kept: KeptStyles | null = JSON.parse(localStorage.getItem(key) ?? 'null')
    return kept?.version === version ? kept : null
  } catch {
    return null
  }
}

/** Has to be called before the view library is loaded, which then finds the styles. */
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
    // If there is no space to store the styles, the next start generates them again.
  }
}
