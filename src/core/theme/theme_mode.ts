/** Which brightness the user wants; `system` follows the phone. */
export type ThemeMode = 'system' | 'light' | 'dark'

const brightness = { system: 'light dark', light: 'light', dark: 'dark' }

/** Puts the brightness in force. The browser fades from one picture to the other, whatever the screen shows. */
export function applyThemeMode(mode: ThemeMode): void {
  const root = document.documentElement
  const wanted = brightness[mode]
  const isFirst = root.style.colorScheme === ''
  if (root.style.colorScheme === wanted) return
  const change = () => {
    root.style.colorScheme = wanted
  }
  if (isFirst || document.hidden) change()
  else document.startViewTransition(change)
}
