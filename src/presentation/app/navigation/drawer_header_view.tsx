import ArrowDropDownRounded from '@mui/icons-material/ArrowDropDownRounded'
import SettingsOutlined from '@mui/icons-material/SettingsOutlined'
import { Box, ButtonBase, IconButton, Tooltip, Typography } from '@mui/material'
import { useRef } from 'react'
import { useTranslate } from '@/core/texts/translate'
import type { UserAccount } from '@/domain/account/user_account'
import { AvatarView } from '@/presentation/shared/profile/avatar/avatar_view'
import { useProfile } from '@/presentation/shared/profile/observation/use_profile'

interface DrawerHeaderViewProps {
  account: UserAccount
  /** Gets the card, at which the list of accounts opens. */
  onShowAccounts: (card: Element) => void
  onOpenProfile: () => void
  onOpenSettings: () => void
}

/** Who is on screen. */
export function DrawerHeaderView({
  account,
  onShowAccounts,
  onOpenProfile,
  onOpenSettings,
}: DrawerHeaderViewProps) {
  const translate = useTranslate()
  const { profile, isLoading } = useProfile(account.userId)
  const card = useRef<HTMLDivElement>(null)
  const showAccounts = () => card.current && onShowAccounts(card.current)
  return (
    <Box
      ref={card}
      sx={({ roles }) => ({
        display: 'flex',
        alignItems: 'center',
        minHeight: 72,
        paddingInlineEnd: '4px',
        borderRadius: '20px',
        backgroundColor: roles.surfaceContainerHigh,
      })}
    >
      <ButtonBase
        onClick={onOpenProfile}
        // A long press.
        onContextMenu={(event) => {
          event.preventDefault()
          showAccounts()
        }}
        sx={{ flex: 1, minWidth: 0, gap: '12px', padding: '12px', borderRadius: '20px', textAlign: 'start' }}
      >
        <AvatarView userId={account.userId} size={48} />
        <Box sx={{ flex: 1, minWidth: 0 }}>
          <Typography
            component="div"
            variant="labelSmall"
            sx={({ roles }) => ({ color: roles.onSurfaceVariant })}
          >
            {translate.get('drawer.current_account')}
          </Typography>
          <Typography component="div" variant="titleSmall" noWrap dir="auto" sx={{ textAlign: 'left' }}>
            {isLoading ? '...' : (profile?.name ?? '-')}
          </Typography>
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
        </Box>
      </ButtonBase>
      <Tooltip title={translate.get('drawer.switch_account')}>
        <IconButton aria-haspopup="dialog" onClick={showAccounts}>
          <ArrowDropDownRounded />
        </IconButton>
      </Tooltip>
      <Tooltip title={translate.get('label.settings')}>
        <IconButton onClick={onOpenSettings}>
          <SettingsOutlined />
        </IconButton>
      </Tooltip>
    </Box>
  )
}
