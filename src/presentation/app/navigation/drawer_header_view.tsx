import ArrowDropDownRounded from '@mui/icons-material/ArrowDropDownRounded'
import SettingsOutlined from '@mui/icons-material/SettingsOutlined'
import { IconButton, Tooltip, Typography } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import type { UserAccount } from '@/domain/account/user_account'
import { AvatarView } from '@/presentation/shared/profile/avatar/avatar_view'
import { useProfile } from '@/presentation/shared/profile/observation/use_profile'
import { DrawerCard } from './drawer_card'

interface DrawerHeaderViewProps {
  account: UserAccount
  /** `card`: the element beside which the list of accounts opens. */
  onShowAccounts: (card: Element) => void
  onOpenProfile: () => void
  onOpenSettings: () => void
}

/** The card of the account on screen. */
export function DrawerHeaderView({
  account,
  onShowAccounts,
  onOpenProfile,
  onOpenSettings,
}: DrawerHeaderViewProps) {
  const translate = useTranslate()
  const { profile, isLoading } = useProfile(account.userId)
  return (
    <DrawerCard
      leading={<AvatarView userId={account.userId} size={48} />}
      caption={translate.get('drawer.current_account')}
      title={isLoading ? '...' : (profile?.name ?? '-')}
      onTap={onOpenProfile}
      onChoose={onShowAccounts}
      actions={(choose) => (
        <>
          <Tooltip title={translate.get('drawer.switch_account')}>
            <IconButton aria-haspopup="dialog" onClick={choose}>
              <ArrowDropDownRounded />
            </IconButton>
          </Tooltip>
          <Tooltip title={translate.get('label.settings')}>
            <IconButton onClick={onOpenSettings}>
              <SettingsOutlined />
            </IconButton>
          </Tooltip>
        </>
      )}
    >
      <Typography
        component="div"
        variant="bodySmall"
        dir="ltr"
        sx={({ roles }) => ({
          color: roles.onSurfaceVariant,
          textAlign: 'left',
          overflowWrap: 'anywhere',
        })}
      >
        {account.mobileNumber || '-'}
      </Typography>
    </DrawerCard>
  )
}
