import { type RefObject, useEffect, useRef } from 'react'
import { useIsCovered } from '@/platform/navigation/in_sight'

/** Gives a page's main field the focus whenever the page is in sight and `isReady` for input again. */
export function useFocusWhen(isReady: boolean): RefObject<HTMLInputElement | null> {
  const field = useRef<HTMLInputElement>(null)
  const isWaiting = !useIsCovered() && isReady
  useEffect(() => {
    if (isWaiting) field.current?.focus()
  }, [isWaiting])
  return field
}
