import { useEffect, useRef } from 'react'
import { useNavigator } from './navigator_view'

/** While `isOn`, the next "back" calls `end` and does nothing else: for a selection, say, that it takes back. */
export function useMode(isOn: boolean, end: () => void): void {
  const navigator = useNavigator()
  const latest = useRef(end)
  latest.current = end
  useEffect(() => {
    if (!isOn) return
    let isOver = false
    const mode = navigator.open(() => null, { kind: 'mode' })
    void mode.result.then(() => isOver || latest.current())
    return () => {
      isOver = true
      navigator.close(mode)
    }
  }, [navigator, isOn])
}
