const key = 'early_text'

/** Keeps what was written into the drawn first screen while the application was on its way, or did not come. */
export function keepEarlyText(page: ParentNode): void {
  const text = page.querySelector('input')?.value
  if (text) sessionStorage.setItem(key, text)
}

/** Whoever takes it has it. */
export function takeEarlyText(): string {
  const text = sessionStorage.getItem(key) ?? ''
  sessionStorage.removeItem(key)
  return text
}
