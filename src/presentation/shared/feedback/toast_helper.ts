import { FloatingSlot } from './floating_slot'

export interface Toast {
  message: string
}

/** Short texts in the middle of the screen that need no answer, one at a time. Can be used outside of views. */
export class ToastHelper {
  static readonly slot = new FloatingSlot<Toast>()

  static show(message: string): void {
    ToastHelper.slot.show({ message })
  }

  static dismiss(): void {
    ToastHelper.slot.clear()
  }
}
