import type { ReactNode } from 'react'
import { FloatingSlot } from './floating_slot'

export type SnackBarType = 'success' | 'error' | 'warning' | 'info'

export interface SnackBarOptions {
  type?: SnackBarType
  /** Takes the place of icon and text. */
  content?: ReactNode
  /** What a tap on the card does, apart from its close button. */
  onTap?: () => void
  /** Who may take this snack bar back; see `dismiss`. */
  owner?: object
}

export interface SnackBar extends SnackBarOptions {
  message: string
  type: SnackBarType
}

/** Short reports above all pages, one at a time. Usable outside views. */
export class SnackBarHelper {
  static readonly slot = new FloatingSlot<SnackBar>()

  static show(message: string, options: SnackBarOptions = {}): void {
    SnackBarHelper.slot.show({ type: 'info', ...options, message })
  }

  /** With an owner only the snack bar of that owner: a page that closes must not take another's message along. */
  static dismiss(owner?: object): void {
    if (owner && SnackBarHelper.slot.current$.value?.owner !== owner) return
    SnackBarHelper.slot.clear()
  }

  /**
   * Whether a form may be sent. `errors` has an entry for each field in its order, none where the field is in
   * order; the first text is shown, because the fields show none themselves.
   */
  static validateForm(errors: readonly (string | null | undefined)[]): boolean {
    // Else "not saved" would stand above what the next attempt has saved.
    if (SnackBarHelper.slot.current$.value?.type === 'error') SnackBarHelper.dismiss()
    const first = errors.find((error) => error !== null && error !== undefined)
    if (first) SnackBarHelper.show(first, { type: 'error' })
    return first === undefined
  }
}
