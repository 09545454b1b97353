import { type RefObject, useEffect, useRef } from 'react'
import { useIsCovered } from '@/platform/navigation/in_sight'

/** Returns a ref for a page's main field, and focuses it whenever the page is in sight and `isReady` is true. */
export function useFocusWhen(isReady: boolean): RefObject<HTMLInputElement | null> {
  const field = useRef<HTMLInputElement>(null)
  const isWaiting = !useIsCovered() && isReady
  useEffect(() => {
    if (isWaiting) field.current?.focus()
  }, [isWaiting])
  return field
}
