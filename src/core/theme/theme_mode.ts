import type { Preferences } from '@/platform/preferences/preferences'

/** The brightness that the user has chosen; `system` follows the phone. */
export type ThemeMode = 'system' | 'light' | 'dark'

export function readThemeMode(preferences: Pick<Preferences, 'getString'>): ThemeMode {
  const stored = preferences.getString('theme_mode')
  return stored === 'light' || stored === 'dark' ? stored : 'system'
}

/** Applies the brightness. The browser cross-fades the whole page, except for the first time. */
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
  // Ignores that the animation is skipped, for example because the page is hidden or changes again at once.
  else document.startViewTransition(change).ready.catch(() => {})
}

/**
 * Sets the colour of the phone's system bars. The page declares one for light and one for dark mode, and this selects
 * the one that the user has chosen.
 */
function colorSystemBars(mode: ThemeMode): void {
  for (const meta of document.querySelectorAll<HTMLMetaElement>('meta[name="theme-color"]')) {
    meta.dataset.brightness ??= meta.media.includes('dark') ? 'dark' : 'light'
    const { brightness } = meta.dataset
    if (mode === 'system') meta.media = `(prefers-color-scheme: ${brightness})`
    else meta.media = brightness === mode ? 'all' : 'not all'
  }
}
