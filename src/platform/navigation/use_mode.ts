import { type RefObject, useEffect, useRef, useState } from 'react'
import type { Route } from './navigator'
import { useNavigator } from './navigator_view'

/**
 * While `isOn`, "back" calls `end` and does nothing else: for a selection, say, that it takes back. What has several
 * steps stays on until the last one is taken back. Where something would be lost with it, `ask` is called instead, and
 * nothing else ends it. Returns its route, which closes with it.
 */
export function useMode(
  isOn: boolean,
  end: () => void,
  ask: (() => void) | null = null,
): RefObject<Route | null> {
  const navigator = useNavigator()
  const latest = useRef({ end, ask })
  latest.current = { end, ask }
  const opened = useRef<Route>(null)
  const [turn, setTurn] = useState(0)
  // biome-ignore lint/correctness/useExhaustiveDependencies: each turn takes one "back"
  useEffect(() => {
    if (!isOn) return
    let isOver = false
    const mode = navigator.open(() => null, { kind: 'mode' })
    opened.current = mode as Route
    void mode.result.then(() => {
      if (isOver) return
      latest.current.end()
      setTurn((before) => before + 1)
    })
    return () => {
      isOver = true
      navigator.close(mode)
    }
  }, [navigator, isOn, turn])
  const isHeld = isOn && ask !== null
  // biome-ignore lint/correctness/useExhaustiveDependencies: each turn has a route of its own
  useEffect(() => {
    if (!isHeld) return
    return opened.current?.addRefusal(() => {
      latest.current.ask?.()
      return true
    })
  }, [isHeld, turn])
  return opened
}
