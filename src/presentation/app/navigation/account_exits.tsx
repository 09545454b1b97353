import LogoutRounded from '@mui/icons-material/LogoutRounded'
import SwitchAccountRounded from '@mui/icons-material/SwitchAccountRounded'
import { Box, Button } from '@mui/material'
import type { MouseEvent } from 'react'
import { AuthStateManager } from '@/application/account/auth_state_manager'
import { useTranslate } from '@/core/texts/translate'
import { mirroredIcon } from '@/core/theme/mirrored_icon'
import type { UserAccount } from '@/domain/account/user_account'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { useService } from '@/platform/service_locator/use_service'
import { useLatest } from '@/platform/streams/use_latest'
import { useLeaving } from '@/presentation/shared/account/use_leaving'
import { showDrawerSelectionPanel } from '@/presentation/shared/drawer/drawer_selection_panel'
import { BusyIcon } from '@/presentation/shared/feedback/busy_icon'
import { DrawerAccountsView } from './drawer_accounts_view'

/** Lets users who cannot complete a required step switch to another account, or sign this one out. */
export function AccountExits({ userId }: { userId: string }) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const accounts = useService(AuthStateManager)
  const hasOthers = useLatest(accounts.authStateStream, () => accounts.accounts.length > 1)
  const { logOut, isLoggingOut } = useLeaving(userId)
  const switchAccount = async ({ currentTarget }: MouseEvent) => {
    const chosen = await showDrawerSelectionPanel<UserAccount>(navigator, {
      anchor: currentTarget,
      title: translate.get('label.accounts'),
      build: () => <DrawerAccountsView {...accounts.currentAuthState} canAdd={false} />,
    })
    // The chosen account may have been signed out while the list was open.
    const isSignedIn = accounts.accounts.some((account) => account.userId === chosen?.userId)
    if (chosen && isSignedIn) await accounts.switchAccount(chosen.userId)
  }
  return (
    <Box sx={{ display: 'flex', flexWrap: 'wrap', justifyContent: 'center', gap: '8px' }}>
      {hasOthers && (
        <Button
          aria-haspopup="dialog"
          disabled={isLoggingOut}
          startIcon={<SwitchAccountRounded />}
          onClick={switchAccount}
        >
          {translate.get('drawer.switch_account')}
        </Button>
      )}
      <Button
        disabled={isLoggingOut}
        startIcon={<BusyIcon icon={LogoutRounded} isBusy={isLoggingOut} />}
        sx={{ '& .MuiButton-startIcon': mirroredIcon }}
        onClick={logOut}
      >
        {translate.get('label.logout')}
      </Button>
    </Box>
  )
}
