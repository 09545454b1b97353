import { useSyncExternalStore } from 'react'
import type { ThemeMode } from './theme_mode'

const darkPhone = '(prefers-color-scheme: dark)'

function watchPhone(changed: () => void): () => void {
  const phone = matchMedia(darkPhone)
  phone.addEventListener('change', changed)
  return () => phone.removeEventListener('change', changed)
}

/** Whether the page is dark. Views only need this to name the brightness, because the colours adapt by themselves. */
export function useIsDark(mode: ThemeMode): boolean {
  const phoneIsDark = useSyncExternalStore(watchPhone, () => matchMedia(darkPhone).matches)
  return mode === 'system' ? phoneIsDark : mode === 'dark'
}
