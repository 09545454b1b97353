import AddRounded from '@mui/icons-material/AddRounded'
import { Box, Divider } from '@mui/material'
import type { AuthState } from '@/application/account/auth_state_manager'
import { useTranslate } from '@/core/texts/translate'
import type { UserAccount } from '@/domain/account/user_account'
import { useClose } from '@/platform/navigation/navigator_view'
import { OtherAccount } from '@/presentation/shared/account/use_account_id'
import { DrawerChoiceTile } from '@/presentation/shared/drawer/drawer_choice_tile'
import { DrawerMenuTile } from '@/presentation/shared/drawer/drawer_menu_tile'
import { AvatarView } from '@/presentation/shared/profile/avatar/avatar_view'
import { useProfile } from '@/presentation/shared/profile/observation/use_profile'

/** What the user has chosen in the list: an account to switch to, or to add another one. */
export type AccountChoice = UserAccount | 'add'

interface DrawerAccountsViewProps extends AuthState {
  canAdd?: boolean
}

/** A list of the signed-in accounts, with an entry to add another one. */
export function DrawerAccountsView({ accounts, currentUser, canAdd = true }: DrawerAccountsViewProps) {
  const translate = useTranslate()
  const close = useClose<AccountChoice>()
  return (
    <Box sx={({ roles }) => ({ backgroundColor: roles.surfaceContainerLow })}>
      <Box
        sx={{
          display: 'flex',
          flexDirection: 'column',
          gap: '4px',
          padding: '8px',
          // A part of the third row stays visible, to show that the list can be scrolled.
          maxHeight: accounts.length > 2 ? 160 : undefined,
          overflow: 'auto',
        }}
      >
        {accounts.map((account) => {
          const isCurrent = account.userId === currentUser?.userId
          return (
            <AccountTile
              key={account.userId}
              account={account}
              isCurrent={isCurrent}
              onTap={isCurrent ? undefined : () => close(account)}
            />
          )
        })}
      </Box>
      {canAdd && (
        <>
          <Divider />
          <Box sx={{ padding: '8px' }}>
            <DrawerMenuTile
              icon={AddRounded}
              label={translate.get('label.add_account')}
              onTap={() => close('add')}
            />
          </Box>
        </>
      )}
    </Box>
  )
}

interface AccountTileProps {
  account: UserAccount
  isCurrent: boolean
  onTap?: () => void
}

function AccountTile({ account, isCurrent, onTap }: AccountTileProps) {
  const translate = useTranslate()
  const { profile, isLoading } = useProfile(account.userId)
  return (
    <DrawerChoiceTile
      leading={
        <OtherAccount value={account.userId}>
          <AvatarView userId={account.userId} size={36} />
        </OtherAccount>
      }
      title={isLoading ? '...' : (profile?.name ?? translate.get('label.account'))}
      subtitle={<bdi dir="ltr">{account.mobileNumber}</bdi>}
      selected={isCurrent}
      onTap={onTap}
    />
  )
}
