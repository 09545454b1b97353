import { type CSSProperties, useEffect, useState } from 'react'

/** In ms: until then a second tap can follow the first. */
const doubleTap = 400

/**
 * The style of a control that comes to mean something else under the finger. Right after the change it takes no tap:
 * the second one of a double tap was meant for what had stood there.
 */
export function useNewMeaning(meaning: string): CSSProperties | undefined {
  const [known, setKnown] = useState(meaning)
  useEffect(() => {
    const timer = setTimeout(() => setKnown(meaning), doubleTap)
    return () => clearTimeout(timer)
  }, [meaning])
  return known === meaning ? undefined : { pointerEvents: 'none' }
}
