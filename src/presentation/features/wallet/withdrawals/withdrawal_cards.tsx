import { Button, Stack, Typography } from '@mui/material'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import type { PaymentAttempt } from '@/domain/payments/payment_attempt'
import type { FinancialBankAccount } from '@/domain/wallet/financial_bank_account'
import type { WalletWithdrawal } from '@/domain/wallet/wallet_withdrawal'
import { AppFormCard } from '@/presentation/shared/forms/app_form_card'
import { walletMoney } from '@/presentation/shared/money/wallet_money'
import { statusText } from '../shared/wallet_status_badge'

/** Says what has to be done before a withdrawal, or why none is possible. */
export function ObstacleCard({ text }: { text: TextKey }) {
  const translate = useTranslate()
  return (
    <AppFormCard>
      <Typography>{translate.get(text)}</Typography>
    </AppFormCard>
  )
}

interface ActiveWithdrawalCardProps {
  withdrawal: WalletWithdrawal
  /** The withdrawal belongs to an earlier request whose answer was lost. */
  isRecovered: boolean
}

export function ActiveWithdrawalCard({ withdrawal, isRecovered }: ActiveWithdrawalCardProps) {
  const translate = useTranslate()
  return (
    <AppFormCard>
      <Typography variant="titleMedium" component="h2">
        {translate.get(isRecovered ? 'financial.withdrawal_recovered' : 'financial.active_withdrawal')}
      </Typography>
      <Typography variant="headlineSmall" component="p" sx={{ marginBlock: '8px' }}>
        {walletMoney(translate, withdrawal.amountRial)}
      </Typography>
      <Typography>{statusText(translate, withdrawal.status)}</Typography>
    </AppFormCard>
  )
}

interface UnknownWithdrawalCardProps {
  attempt: PaymentAttempt
  /** Undefined if the bank account can no longer be used. */
  bank: FinancialBankAccount | undefined
  enabled: boolean
  onGiveUp: () => void
}

/** An earlier request that the service does not know. The user can send it again unchanged, or give it up. */
export function UnknownWithdrawalCard({ attempt, bank, enabled, onGiveUp }: UnknownWithdrawalCardProps) {
  const translate = useTranslate()
  return (
    <AppFormCard>
      <Stack spacing="8px" sx={{ alignItems: 'start' }}>
        <Typography>{translate.get('financial.withdrawal_unregistered_attempt')}</Typography>
        {attempt.amountRial !== null && (
          <Typography variant="headlineSmall" component="p">
            {walletMoney(translate, attempt.amountRial)}
          </Typography>
        )}
        <Typography>{bank ? bank.label : translate.get('financial.bank_unavailable')}</Typography>
        <Button variant="outlined" disabled={!enabled} onClick={onGiveUp}>
          {translate.get('financial.give_up_withdrawal')}
        </Button>
      </Stack>
    </AppFormCard>
  )
}
