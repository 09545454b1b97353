import { type ReactNode, useEffect } from 'react'
import { SnackBarHelper } from './snack_bar_helper'

/** Reports the message of a screen's state as a snack bar, once for each new text, and shows what is inside. */
export function SnackBarNotice({ message, children }: { message: string; children?: ReactNode }) {
  useEffect(() => SnackBarHelper.show(message, { type: 'error' }), [message])
  return children
}
