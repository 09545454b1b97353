import { useEffect, useRef, useState } from 'react'
import { useNavigator } from './navigator_view'

/**
 * While `isOn`, "back" calls `end` and does nothing else: for a selection, say, that it takes back. What has several
 * steps stays on until the last one is taken back.
 */
export function useMode(isOn: boolean, end: () => void): void {
  const navigator = useNavigator()
  const latest = useRef(end)
  latest.current = end
  const [turn, setTurn] = useState(0)
  // biome-ignore lint/correctness/useExhaustiveDependencies: each turn takes one "back"
  useEffect(() => {
    if (!isOn) return
    let isOver = false
    const mode = navigator.open(() => null, { kind: 'mode' })
    void mode.result.then(() => {
      if (isOver) return
      latest.current()
      setTurn((before) => before + 1)
    })
    return () => {
      isOver = true
      navigator.close(mode)
    }
  }, [navigator, isOn, turn])
}
