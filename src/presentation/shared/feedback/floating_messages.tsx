import type { ReactNode } from 'react'
import { createPortal } from 'react-dom'
import { useLatest } from '@/platform/streams/use_latest'
import type { Floating, FloatingSlot } from './floating_slot'
import { SnackBarHelper } from './snack_bar_helper'
import { SnackBarView } from './snack_bar_view'
import { ToastHelper } from './toast_helper'
import { ToastView } from './toast_view'
import { useCutTextNotice } from './use_cut_text_notice'

/** Shows snack bars and toasts above everything else. Rendered once in the application, beside the pages. */
export function FloatingMessages() {
  useCutTextNotice()
  return (
    <>
      <Current slot={SnackBarHelper.slot}>{(snackBar) => <SnackBarView snackBar={snackBar} />}</Current>
      <Current slot={ToastHelper.slot}>{(toast) => <ToastView toast={toast} />}</Current>
    </>
  )
}

function Current<T extends object>({
  slot,
  children,
}: {
  slot: FloatingSlot<T>
  children: (message: Floating<T>) => ReactNode
}) {
  const message = useLatest(slot.current$, () => slot.current$.value)
  // Each message gets a new element at the end of the document: screen readers announce only what is new, and an open
  // dialog hides from them everything that was beside it when it opened.
  return message && createPortal(children(message), document.body, String(message.id))
}
