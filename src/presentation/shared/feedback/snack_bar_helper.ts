import type { ReactNode } from 'react'
import { FloatingSlot } from './floating_slot'

export type SnackBarType = 'success' | 'error' | 'warning' | 'info'

export interface SnackBarOptions {
  type?: SnackBarType
  /** Replaces icon and text. */
  content?: ReactNode
  /** Runs when the user taps the card anywhere but on its close button. */
  onTap?: () => void
  /** The object to which this snack bar belongs; see `dismiss`. */
  owner?: object
}

export interface SnackBar extends SnackBarOptions {
  message: string
  type: SnackBarType
}

/** Short messages above all pages, one at a time. Can be used outside of views. */
export class SnackBarHelper {
  static readonly slot = new FloatingSlot<SnackBar>()

  static show(message: string, options: SnackBarOptions = {}): void {
    SnackBarHelper.slot.show({ type: 'info', ...options, message })
  }

  /** With an owner, dismisses only that owner's snack bar: a closing page must not remove another page's message. */
  static dismiss(owner?: object): void {
    if (owner && SnackBarHelper.slot.current$.value?.owner !== owner) return
    SnackBarHelper.slot.clear()
  }

  /**
   * Returns whether a form may be sent. `errors` has one entry for each field, in the order of the form; null or
   * undefined if the field is valid. Shows the first error, because the fields are only marked and do not show the
   * text.
   */
  static validateForm(errors: readonly (string | null | undefined)[]): boolean {
    // Removes the last error: "not saved" must not stay on screen after the next attempt has succeeded.
    if (SnackBarHelper.slot.current$.value?.type === 'error') SnackBarHelper.dismiss()
    const first = errors.find((error) => error !== null && error !== undefined)
    if (first) SnackBarHelper.show(first, { type: 'error' })
    return first === undefined
  }
}
