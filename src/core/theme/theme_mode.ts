import type { Preferences } from '@/platform/preferences/preferences'

/** Which brightness the user wants; `system` follows the phone. */
export type ThemeMode = 'system' | 'light' | 'dark'

export function readThemeMode(preferences: Pick<Preferences, 'getString'>): ThemeMode {
  const stored = preferences.getString('theme_mode')
  return stored === 'light' || stored === 'dark' ? stored : 'system'
}

/** Puts the brightness in force. The browser fades from one picture to the other, whatever the screen shows. */
export function applyThemeMode(mode: ThemeMode): void {
  const { style } = document.documentElement
  const colorScheme = mode === 'system' ? 'light dark' : mode
  if (style.colorScheme === colorScheme) return
  const isFirst = style.colorScheme === ''
  const change = () => {
    style.colorScheme = colorScheme
    colorSystemBars(mode)
  }
  if (isFirst) change()
  // A page out of sight, or one that changes again at once, goes without the fading.
  else document.startViewTransition(change).ready.catch(() => {})
}

/** The page names a colour for the phone's bars in each brightness; the user's choice decides between them. */
function colorSystemBars(mode: ThemeMode): void {
  for (const meta of document.querySelectorAll<HTMLMetaElement>('meta[name="theme-color"]')) {
    meta.dataset.brightness ??= meta.media.includes('dark') ? 'dark' : 'light'
    const { brightness } = meta.dataset
    if (mode === 'system') meta.media = `(prefers-color-scheme: ${brightness})`
    else meta.media = brightness === mode ? 'all' : 'not all'
  }
}
