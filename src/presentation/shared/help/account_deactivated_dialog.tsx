/*
 * Shows a dialog about a deactivated account, with a button that opens the support contact. The
 * exported function pushes the component as a route of its own, which is why the component can
 * close itself and ask the navigator whether it is still open.
 */
import { Button, DialogActions, DialogContent, DialogTitle, Typography } from '@mui/material'
import { ExternalLinkService } from '@/application/device/external_link_service'
import { useTranslate } from '@/core/texts/translate'
import type { AppNavigator } from '@/platform/navigation/navigator'
import { useClose, useNavigator, useRoute } from '@/platform/navigation/navigator_view'
import { useService } from '@/platform/service_locator/use_service'
import { SnackBarHelper } from '@/presentation/shared/feedback/snack_bar_helper'
import { supportContact } from './support_contact'

function AccountDeactivatedDialog({ mobileNumber }: { mobileNumber?: string }) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const route = useRoute()
  const close = useClose()
  const links = useService(ExternalLinkService)
  // Null if there is no valid contact; the button for support is then left out.
  const contact = supportContact()
  const open = async (address: string) => {
    const isOpened = await links.open(address)
    // The user may close the dialog while the link is being opened. A failure is then not
    // reported, because the message would appear over another page.
    if (isOpened || !navigator.isOpen(route)) return
    SnackBarHelper.show(translate.get('help.contactUnavailable'))
  }
  // Without a number there is no title. The number is isolated and set left to right, so that a
  // right-to-left language does not reorder its parts.
  return (
    <>
      {mobileNumber && (
        <DialogTitle>
          <bdi dir="ltr">{mobileNumber}</bdi>
        </DialogTitle>
      )}
      <DialogContent>
        <Typography variant="bodyMedium">{translate.get('errors.account_deactivated')}</Typography>
      </DialogContent>
      <DialogActions>
        {contact && <Button onClick={() => open(contact)}>{translate.get('help.contactSupport')}</Button>}
        <Button onClick={() => close()}>{translate.get('label.close')}</Button>
      </DialogActions>
    </>
  )
}

/**
 * Tells that the service has deactivated an account, and leads to support. `mobileNumber` says which one, unless the user
 * has just typed it. Ends when the dialog is closed.
 */
export function showAccountDeactivatedDialog(navigator: AppNavigator, mobileNumber?: string): Promise<void> {
  return navigator.push(() => <AccountDeactivatedDialog mobileNumber={mobileNumber} />, { kind: 'dialog' })
}
