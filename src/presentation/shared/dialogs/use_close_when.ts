import { useEffect } from 'react'
import { useClose } from '@/platform/navigation/navigator_view'

/** Closes the page, sheet or dialog once `isOver` is true, for example because what it shows has been deleted. */
export function useCloseWhen(isOver: boolean): void {
  const close = useClose()
  useEffect(() => {
    if (isOver) close()
  }, [isOver, close])
}
