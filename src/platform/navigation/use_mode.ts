import { type RefObject, useEffect, useRef, useState } from 'react'
import type { Route } from './navigator'
import { useNavigator } from './navigator_view'

/**
 * While `isOn` is true, "back" only calls `end`: to clear a selection, for example. A mode of several steps stays on
 * until `end` has undone the last one. If something would be lost, pass `ask`: the mode's route then refuses to close,
 * and "back" calls `ask` instead of `end`. Returns that route, which closes when the mode ends.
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
  // biome-ignore lint/correctness/useExhaustiveDependencies: each `turn` opens a new route, which handles one "back"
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
  // biome-ignore lint/correctness/useExhaustiveDependencies: each `turn` has a new route, which needs the refusal too
  useEffect(() => {
    if (!isHeld) return
    return opened.current?.addRefusal(() => {
      latest.current.ask?.()
      return true
    })
  }, [isHeld, turn])
  return opened
}
