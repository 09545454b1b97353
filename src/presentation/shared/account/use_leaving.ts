import { useState } from 'react'
import { LogoutCurrentDeviceUseCase } from '@/application/account/logout_current_device_use_case'
import { ReasonsToStay } from '@/application/account/reasons_to_stay'
import { useTranslate } from '@/core/texts/translate'
import { useNavigator, useRoute } from '@/platform/navigation/navigator_view'
import { useService } from '@/platform/service_locator/use_service'
import { ConfirmationDialog } from '@/presentation/shared/dialogs/confirmation_dialog'
import { SnackBarHelper } from '@/presentation/shared/feedback/snack_bar_helper'
import { mayLeave } from './may_leave'

interface Leaving {
  /**
   * Returns whether the account may be signed out or deleted: nothing is against it, or the user confirms it all the
   * same.
   */
  isFreeToLeave: () => Promise<boolean>
  /** Signs the account out on this device, if its user confirms it. */
  logOut: () => Promise<void>
  isLoggingOut: boolean
}

/**
 * For views that sign an account out on this device, or that have to ask `isFreeToLeave` before they delete the
 * account.
 */
export function useLeaving(userId: string): Leaving {
  const translate = useTranslate()
  const navigator = useNavigator()
  const route = useRoute()
  const reasons = useService(ReasonsToStay).all
  const logout = useService(LogoutCurrentDeviceUseCase)
  const [isLoggingOut, setLoggingOut] = useState(false)

  const isOpen = () => route === null || navigator.isOpen(route)
  const isFreeToLeave = () => mayLeave({ userId, reasons, isOpen, navigator, translate })
  const logOut = async () => {
    if (!(await isFreeToLeave())) return
    const confirmed = await ConfirmationDialog.show(navigator, {
      title: 'label.logout',
      message: 'label.logout_confirm',
      confirm: 'label.logout',
    })
    if (!confirmed || !isOpen()) return
    setLoggingOut(true)
    const loggedOut = await logout.call(userId).finally(() => setLoggingOut(false))
    if (!loggedOut.ok) {
      SnackBarHelper.show(translate.explain(loggedOut.failure), { type: 'error' })
    } else if (!loggedOut.value) {
      // The service will finish the sign-out later.
      SnackBarHelper.show(translate.get('sessions.pending'))
    }
  }
  return { isFreeToLeave, logOut, isLoggingOut }
}
