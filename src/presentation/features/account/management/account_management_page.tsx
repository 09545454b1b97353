/*
 * Lays out the actions for one account as tiles in two sections and connects each tile to a page,
 * a dialog or the logout. The header takes its number from the signed-in accounts, looked up by
 * `userId`. Pages and the dialog open through the navigator, with builders and cubit factories
 * that the caller supplies. Only deletion is preceded here by a check whether the user may leave.
 */
import DeleteForeverRounded from '@mui/icons-material/DeleteForeverRounded'
import LogoutRounded from '@mui/icons-material/LogoutRounded'
import PhoneIphoneRounded from '@mui/icons-material/PhoneIphoneRounded'
import SecurityRounded from '@mui/icons-material/SecurityRounded'
import { Box, Divider } from '@mui/material'
import type { ReactNode } from 'react'
import { AuthStateManager } from '@/application/account/auth_state_manager'
import { useTranslate } from '@/core/texts/translate'
import { withAlpha } from '@/core/theme/colors'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { useService } from '@/platform/service_locator/use_service'
import { useLatest } from '@/platform/streams/use_latest'
import { useLeaving } from '@/presentation/shared/account/use_leaving'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import type { ChangePhoneCubit } from '../change_phone/change_phone_cubit'
import { ChangePhonePage } from '../change_phone/change_phone_page'
import type { DeleteAccountCubit } from '../delete_account/delete_account_cubit'
import { DeleteAccountDialog } from '../delete_account/delete_account_dialog'
import { AccountHeader } from './account_header'
import { ManagementTile } from './management_tile'

interface AccountManagementPageProps {
  userId: string
  /**
   * Handed to the navigator as it is, so it is not called while this page renders.
   */
  buildSecurity: () => ReactNode
  /**
   * Both factories are only passed on. The page or dialog that opens gets the factory instead of a
   * finished cubit, so this page holds none.
   */
  createChangePhoneCubit: () => ChangePhoneCubit
  createDeleteAccountCubit: () => DeleteAccountCubit
}

/** What users can do with a signed-in account: open its security settings, change its number, sign out or delete it. */
export function AccountManagementPage({
  userId,
  buildSecurity,
  createChangePhoneCubit,
  createDeleteAccountCubit,
}: AccountManagementPageProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const accounts = useService(AuthStateManager)
  // The number is looked up in the list of accounts and not read from the stream's events. It is
  // '' when the list has no account with this id.
  const mobileNumber = useLatest(
    accounts.authStateStream,
    () => accounts.accounts.find((account) => account.userId === userId)?.mobileNumber ?? '',
  )
  const { isFreeToLeave, logOut, isLoggingOut } = useLeaving(userId)

  // The builder closes over the number of the render in which the tile was tapped. A later change
  // of `mobileNumber` does not reach the opened page through this prop.
  const changePhone = () =>
    navigator.push(() => (
      <ChangePhonePage createCubit={createChangePhoneCubit} currentMobileNumber={mobileNumber} />
    ))

  // The dialog opens only after `isFreeToLeave` has resolved to true; otherwise nothing more
  // happens here.
  const confirmDeletion = async () => {
    if (await isFreeToLeave()) await DeleteAccountDialog.show(navigator, createDeleteAccountCubit)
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
            onTap={logOut}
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

/**
 * `overflow: 'hidden'` clips the full-width tiles to the rounded corners. The constant may stand
 * below the component because it is read only at render time, after the module has loaded.
 */
const sectionStyle = { borderRadius: '20px', overflow: 'hidden' } as const
