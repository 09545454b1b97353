import { useLayoutEffect, useRef } from 'react'

/**
 * For a control that opens something to choose from: `const pick = useChoice(() => navigator.push(…), onChanged)`.
 * Meanwhile the form goes on loading and changing, so the choice is told to the `onChosen` of its own moment, not
 * to the one with which the control was opened; and to nobody when the control has gone.
 */
export function useChoice<T>(
  open: () => Promise<T | undefined>,
  onChosen: (choice: T) => void,
): () => Promise<void> {
  const latest = useRef<typeof onChosen>(undefined)
  useLayoutEffect(() => {
    latest.current = onChosen
    return () => {
      latest.current = undefined
    }
  })
  return async () => {
    const choice = await open()
    if (choice !== undefined) latest.current?.(choice)
  }
}
