const key = 'early_text'

/**
 * Stores what the user has typed into the prerendered first screen before the application was loaded. The text survives
 * a reload, in case the application could not start.
 */
export function keepEarlyText(page: ParentNode): void {
  const text = page.querySelector('input')?.value
  if (text) sessionStorage.setItem(key, text)
}

/** Returns the stored text and removes it. */
export function takeEarlyText(): string {
  const text = sessionStorage.getItem(key) ?? ''
  sessionStorage.removeItem(key)
  return text
}
