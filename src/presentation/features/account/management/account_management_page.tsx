import DeleteForeverRounded from '@mui/icons-material/DeleteForeverRounded'
import LogoutRounded from '@mui/icons-material/LogoutRounded'
import PhoneIphoneRounded from '@mui/icons-material/PhoneIphoneRounded'
import SecurityRounded from '@mui/icons-material/SecurityRounded'
import { Box, Divider } from '@mui/material'
import { type ReactNode, useState } from 'react'
import { AuthStateManager } from '@/application/abstractions/auth_state_manager'
import { ReasonsToStay } from '@/application/abstractions/reasons_to_stay'
import type { Result } from '@/core/errors/result'
import { SnackBarHelper } from '@/core/helpers/snack_bar_helper'
import { useTranslate } from '@/core/texts/translate'
import { withAlpha } from '@/core/theme/colors'
import { useNavigator, useRoute } from '@/platform/navigation/navigator_view'
import { useService } from '@/platform/service_locator/use_service'
import { useLatest } from '@/platform/streams/use_latest'
import { AppScaffold } from '@/presentation/shared/widgets/app_scaffold'
import { ConfirmationDialog } from '@/presentation/shared/widgets/confirmation_dialog'
import type { ChangePhoneBloc } from '../change_phone/change_phone_bloc'
import { ChangePhonePage } from '../change_phone/change_phone_page'
import type { DeleteAccountBloc } from '../delete_account/delete_account_bloc'
import { DeleteAccountDialog } from '../delete_account/delete_account_dialog'
import { AccountHeader } from './account_header'
import { ManagementTile } from './management_tile'
import { mayLeave } from './may_leave'

interface AccountManagementPageProps {
  userId: string
  buildSecurity: () => ReactNode
  /** Answers false when the service will finish it later. */
  logOut: () => Promise<Result<boolean>>
  createChangePhoneBloc: () => ChangePhoneBloc
  createDeleteAccountBloc: () => DeleteAccountBloc
}

/** What the user of a signed-in account can do with it. */
export function AccountManagementPage({
  userId,
  buildSecurity,
  logOut,
  createChangePhoneBloc,
  createDeleteAccountBloc,
}: AccountManagementPageProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const route = useRoute()
  const accounts = useService(AuthStateManager)
  const reasons = useService(ReasonsToStay).all
  const mobileNumber = useLatest(
    accounts.authStateStream,
    () => accounts.accounts.find((account) => account.userId === userId)?.mobileNumber ?? '',
  )
  const [isLoggingOut, setLoggingOut] = useState(false)

  const isOpen = () => navigator.isOpen(route)
  const isFreeToLeave = () => mayLeave({ userId, reasons, isOpen, navigator, translate })

  const changePhone = () =>
    navigator.push(() => (
      <ChangePhonePage createBloc={createChangePhoneBloc} currentMobileNumber={mobileNumber} />
    ))

  const confirmLogout = async () => {
    if (!(await isFreeToLeave())) return
    const confirmed = await ConfirmationDialog.show(navigator, {
      title: 'label.logout',
      message: 'label.logout_confirm',
      confirm: 'label.logout',
    })
    if (!confirmed || !isOpen()) return
    setLoggingOut(true)
    const loggedOut = await logOut().finally(() => setLoggingOut(false))
    if (!loggedOut.ok) {
      SnackBarHelper.show(translate.getByName(loggedOut.failure.messageKey), { type: 'error' })
      return
    }
    if (isOpen()) navigator.popToFirst()
    if (!loggedOut.value) SnackBarHelper.show(translate.get('sessions.pending'))
  }

  const confirmDeletion = async () => {
    if (await isFreeToLeave()) await DeleteAccountDialog.show(navigator, createDeleteAccountBloc)
  }

  return (
    <AppScaffold title={translate.get('label.account_management')}>
      <Box
        sx={{
          display: 'flex',
          flexDirection: 'column',
          gap: '16px',
          maxWidth: 632,
          marginInline: 'auto',
          padding: '16px',
        }}
      >
        <AccountHeader userId={userId} mobileNumber={mobileNumber} />
        <Box sx={({ roles }) => ({ ...sectionStyle, backgroundColor: roles.surfaceContainer })}>
          <ManagementTile
            icon={SecurityRounded}
            title={translate.get('label.security_and_privacy')}
            onTap={() => navigator.push(buildSecurity)}
          />
          <Divider />
          <ManagementTile
            icon={PhoneIphoneRounded}
            title={translate.get('label.change_phone_number')}
            subtitle={translate.get('label.change_phone_subtitle')}
            onTap={changePhone}
          />
          <Divider />
          <ManagementTile
            icon={LogoutRounded}
            title={translate.get('label.logout')}
            isBusy={isLoggingOut}
            onTap={confirmLogout}
          />
        </Box>
        <Box sx={({ roles }) => ({ ...sectionStyle, backgroundColor: withAlpha(roles.error, 0.08) })}>
          <ManagementTile
            icon={DeleteForeverRounded}
            title={translate.get('label.delete_account')}
            isDangerous
            onTap={confirmDeletion}
          />
        </Box>
      </Box>
    </AppScaffold>
  )
}

const sectionStyle = { borderRadius: '20px', overflow: 'hidden' } as const
