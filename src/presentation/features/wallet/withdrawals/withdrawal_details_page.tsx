import CloseRounded from '@mui/icons-material/CloseRounded'
import { Box, Stack, Typography } from '@mui/material'
import { toCalendarDate } from '@/core/formats/format_date'
import { useTranslate } from '@/core/texts/translate'
import { canCancelWithdrawal, type WalletWithdrawal } from '@/domain/wallet/wallet_withdrawal'
import { useClose, useNavigator } from '@/platform/navigation/navigator_view'
import { useCubitState, useOwned } from '@/platform/state_holders/hooks'
import { ConfirmationDialog } from '@/presentation/shared/dialogs/confirmation_dialog'
import { AppFormCard } from '@/presentation/shared/forms/app_form_card'
import { FormActionBar } from '@/presentation/shared/forms/form_action_bar'
import { walletMoney } from '@/presentation/shared/money/wallet_money'
import { FinancialPage } from '../shared/financial_page'
import { MaskedNumber } from '../shared/masked_number'
import { statusText } from '../shared/wallet_status_badge'
import type { WithdrawalDetailsCubit } from './withdrawal_details_cubit'

export function WithdrawalDetailsPage({ createCubit }: { createCubit: () => WithdrawalDetailsCubit }) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const close = useClose()
  const cubit = useOwned(createCubit)
  const { known, isBusy } = useCubitState(cubit)
  const { withdrawal } = known
  const cancel = async (cancelled: WalletWithdrawal) => {
    const confirmed = await ConfirmationDialog.show(navigator, {
      title: 'financial.cancel_withdrawal',
      message: 'financial.cancel_withdrawal_hint',
      confirm: 'financial.confirm',
      cancel: 'label.close',
    })
    if (confirmed) await cubit.cancel(cancelled)
  }
  return (
    <FinancialPage
      cubit={cubit}
      title="financial.withdrawal_details"
      bottom={
        withdrawal &&
        canCancelWithdrawal(withdrawal) && (
          <FormActionBar
            primaryLabel={translate.get('financial.cancel_withdrawal')}
            primaryIcon={CloseRounded}
            onPrimary={() => cancel(withdrawal)}
            onSecondary={() => close()}
            busy={isBusy}
          />
        )
      }
    >
      {withdrawal && (
        <>
          <AppFormCard>
            <Stack
              sx={{
                alignItems: 'center',
                gap: '8px',
                paddingBlock: '8px',
                textAlign: 'center',
                userSelect: 'text',
              }}
            >
              <Typography
                variant="headlineMedium"
                component="p"
                color="textPrimary"
                sx={{ fontWeight: 700, overflowWrap: 'anywhere' }}
              >
                {walletMoney(translate, withdrawal.amountRial)}
              </Typography>
              <Typography variant="titleMedium" component="h2" role="status">
                {statusText(translate, withdrawal.status)}
              </Typography>
              <MaskedNumber>{withdrawal.maskedIban}</MaskedNumber>
              {withdrawal.bankReference !== null && (
                <Typography>
                  {translate.get('financial.reference_number')}:{' '}
                  <bdi dir="ltr">{withdrawal.bankReference}</bdi>
                </Typography>
              )}
            </Stack>
          </AppFormCard>
          {withdrawal.status === 'RequiresReview' && (
            <Typography>{translate.get('financial.withdrawal_review_hint')}</Typography>
          )}
          {withdrawal.audit.map(({ action, occurredAtUtc }) => (
            <Box key={`${action} ${occurredAtUtc.getTime()}`} sx={{ paddingInline: '8px' }}>
              <Typography>{statusText(translate, action)}</Typography>
              <Typography variant="bodySmall" sx={({ roles }) => ({ color: roles.onSurfaceVariant })}>
                {toCalendarDate(occurredAtUtc, translate.language)}
              </Typography>
            </Box>
          ))}
        </>
      )}
    </FinancialPage>
  )
}
