import { useState } from 'react'
import { reaction } from '@/platform/taps/pauses'

/**
 * Knows whether the user is turning the wheel, or was doing so a moment ago. Screen readers also scroll the wheel, to
 * the item that they read out, but that chooses nothing.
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
        // On a busy phone the wheel may still roll. Then its "scroll" event comes first and cancels this callback.
        frame = requestAnimationFrame(() => {
          isTurned = false
        })
      }, reaction)
    }
    return {
      /** `held`: a finger is on the wheel. */
      begin(held = false) {
        isTurned = true
        isHeld = held
        goOn()
      },
      /** To be called whenever the wheel moves. Returns whether the user is the one who moves it. */
      goesOn() {
        if (isTurned) goOn()
        return isTurned
      },
    }
  })
  return turning
}
