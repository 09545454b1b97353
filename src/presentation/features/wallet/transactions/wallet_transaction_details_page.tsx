import { Stack, Typography } from '@mui/material'
import { toCalendarDate } from '@/core/formats/format_date'
import { useTranslate } from '@/core/texts/translate'
import type { WalletActivity } from '@/domain/wallet/wallet_activity'
import { IconBadge } from '@/presentation/shared/feedback/icon_badge'
import { AppFormCard } from '@/presentation/shared/forms/app_form_card'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import { walletMoney } from '@/presentation/shared/money/wallet_money'
import { WalletStatusBadge } from '../shared/wallet_status_badge'
import { kindIcon, kindText } from './activity_look'

export function WalletTransactionDetailsPage({ activity }: { activity: WalletActivity }) {
  const translate = useTranslate()
  return (
    <AppScaffold title={translate.get('financial.transaction_details')}>
      <Stack sx={{ maxWidth: 632, marginInline: 'auto', padding: '16px' }}>
        <AppFormCard>
          <Stack sx={{ alignItems: 'center', gap: '12px', paddingBlock: '16px', textAlign: 'center' }}>
            <IconBadge icon={kindIcon(activity)} size={80} iconSize={44} />
            <Typography variant="headlineSmall" component="p">
              {walletMoney(translate, activity.amountRial)}
            </Typography>
            <Typography variant="titleMedium" component="h2">
              {kindText(translate, activity)}
            </Typography>
            <WalletStatusBadge status={activity.status} />
            <Typography>{toCalendarDate(activity.createdAtUtc, translate.language)}</Typography>
            {activity.reference !== null && (
              <Typography sx={{ userSelect: 'text' }}>
                {translate.get('financial.reference_number')}: <bdi dir="ltr">{activity.reference}</bdi>
              </Typography>
            )}
          </Stack>
        </AppFormCard>
      </Stack>
    </AppScaffold>
  )
}
