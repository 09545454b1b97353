import { useEffect } from 'react'
import { useIsCovered } from '@/platform/navigation/in_sight'
import { useNavigator, useRoute } from '@/platform/navigation/navigator_view'

/** Closes the page half a second after its work is done and nothing covers it, so that the user sees the result. */
export function useCloseWhenDone(isDone: boolean, answer: boolean): void {
  const navigator = useNavigator()
  const route = useRoute()
  const isCovered = useIsCovered()
  useEffect(() => {
    if (!isDone || isCovered || !route) return
    const timer = setTimeout(() => navigator.close(route, answer), 500)
    return () => clearTimeout(timer)
  }, [navigator, route, isDone, isCovered, answer])
}
