import { useState } from 'react'
import { reaction } from '@/platform/taps/pauses'

/**
 * Whether somebody turns the wheel, or has done so a moment ago. A screen reader scrolls it as well, to what it reads out,
 * and has chosen nothing by that.
 */
export function useTurning() {
  const [turning] = useState(() => {
    let isTurned = false
    let isHeld = false
    let timer: ReturnType<typeof setTimeout>
    let frame = 0
    const goOn = () => {
      clearTimeout(timer)
      cancelAnimationFrame(frame)
      if (isHeld) return
      timer = setTimeout(() => {
        // On a busy phone it may still roll, of which the page hears before this.
        frame = requestAnimationFrame(() => {
          isTurned = false
        })
      }, reaction)
    }
    return {
      /** `isHeld`: a finger lies on it. */
      begin(held = false) {
        isTurned = true
        isHeld = held
        goOn()
      },
      /** To be asked whenever it moves. */
      goesOn() {
        if (isTurned) goOn()
        return isTurned
      },
    }
  })
  return turning
}
