import { useEffect } from 'react'
import { useClose } from '@/platform/navigation/navigator_view'

/** Closes the page or sheet once that is so: what it shows has gone, for example. */
export function useCloseWhen(isOver: boolean): void {
  const close = useClose()
  useEffect(() => {
    if (isOver) close()
  }, [isOver, close])
}
