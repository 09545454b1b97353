import { useLayoutEffect, useRef } from 'react'

/**
 * For a control that opens a page or menu of choices: `const pick = useChoice(() => navigator.push(…), onChanged)`.
 * Calls the `onChosen` of the latest rendering, because the form may load and change while the user chooses. If the
 * control has been unmounted meanwhile, nothing is called.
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
