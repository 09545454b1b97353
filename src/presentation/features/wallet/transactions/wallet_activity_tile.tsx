import ChevronRightRounded from '@mui/icons-material/ChevronRightRounded'
import { Box, ButtonBase, Typography } from '@mui/material'
import { toCalendarDate } from '@/core/formats/format_date'
import { useTranslate } from '@/core/texts/translate'
import { withAlpha } from '@/core/theme/colors'
import { mirroredIcon } from '@/core/theme/mirrored_icon'
import type { WalletActivity } from '@/domain/wallet/wallet_activity'
import { IconBadge } from '@/presentation/shared/feedback/icon_badge'
import { walletMoney } from '@/presentation/shared/money/wallet_money'
import { WalletStatusBadge } from '../shared/wallet_status_badge'
import { kindIcon, kindText } from './activity_look'

export function WalletActivityTile({ activity, onTap }: { activity: WalletActivity; onTap: () => void }) {
  const translate = useTranslate()
  return (
    <ButtonBase
      onClick={onTap}
      sx={({ roles }) => ({
        display: 'grid',
        justifyContent: 'stretch',
        justifyItems: 'stretch',
        gap: '12px',
        width: '100%',
        padding: '16px',
        border: `1px solid ${withAlpha(roles.outlineVariant, 0.5)}`,
        borderRadius: '20px',
        backgroundColor: roles.surfaceContainerLowest,
        textAlign: 'start',
      })}
    >
      <Box component="span" sx={{ display: 'flex', alignItems: 'center', gap: '12px' }}>
        <IconBadge icon={kindIcon(activity)} size={44} />
        <Box component="span" sx={{ flex: 1, minWidth: 0 }}>
          <Typography variant="titleSmall" component="span" sx={{ display: 'block' }}>
            {kindText(translate, activity)}
          </Typography>
          <Typography
            variant="bodySmall"
            component="span"
            sx={({ roles }) => ({ color: roles.onSurfaceVariant })}
          >
            {toCalendarDate(activity.createdAtUtc, translate.language)}
          </Typography>
        </Box>
        <ChevronRightRounded sx={({ roles }) => ({ color: roles.outline, ...mirroredIcon })} />
      </Box>
      <Box component="span" sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: '8px' }}>
        <Typography variant="titleMedium" component="span" sx={{ flex: 1 }}>
          {activity.isCredit ? '+' : '−'} {walletMoney(translate, activity.amountRial)}
        </Typography>
        <WalletStatusBadge status={activity.status} />
      </Box>
    </ButtonBase>
  )
}
