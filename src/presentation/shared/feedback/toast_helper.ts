import { FloatingSlot } from './floating_slot'

export interface Toast {
  message: string
}

/** A line of text in the middle of the screen that needs no answer, one at a time. Usable outside views. */
export class ToastHelper {
  static readonly slot = new FloatingSlot<Toast>()

  static show(message: string): void {
    ToastHelper.slot.show({ message })
  }

  static dismiss(): void {
    ToastHelper.slot.clear()
  }
}
