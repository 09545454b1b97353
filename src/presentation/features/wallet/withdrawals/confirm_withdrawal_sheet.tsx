import CheckRounded from '@mui/icons-material/CheckRounded'
import { Stack, Typography } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import type { Rial } from '@/domain/payments/rial'
import type { FinancialBankAccount } from '@/domain/wallet/financial_bank_account'
import type { AppNavigator } from '@/platform/navigation/navigator'
import { useClose } from '@/platform/navigation/navigator_view'
import { SheetHandle } from '@/presentation/shared/dialogs/sheet_handle'
import { FormActionBar } from '@/presentation/shared/forms/form_action_bar'
import { WrittenText } from '@/presentation/shared/layout/written_text'
import { walletMoney } from '@/presentation/shared/money/wallet_money'
import { MaskedNumber } from '../shared/masked_number'

interface ConfirmWithdrawalSheetProps {
  amountRial: Rial
  bank: FinancialBankAccount
}

/** Shows the amount and the bank account once more. Closes with true if the user confirms the withdrawal. */
export function ConfirmWithdrawalSheet({ amountRial, bank }: ConfirmWithdrawalSheetProps) {
  const translate = useTranslate()
  const close = useClose<boolean>()
  return (
    <>
      <SheetHandle />
      <Stack spacing="8px" sx={{ padding: '0 16px' }}>
        <Typography variant="titleLarge" component="h2">
          {translate.get('financial.confirm_withdrawal')}
        </Typography>
        <Typography variant="headlineSmall" component="p">
          {walletMoney(translate, amountRial)}
        </Typography>
        <WrittenText>{bank.label}</WrittenText>
        <MaskedNumber>{bank.maskedIban}</MaskedNumber>
        <Typography variant="bodyMedium" sx={({ roles }) => ({ color: roles.onSurfaceVariant })}>
          {translate.get('financial.withdrawal_hint')}
        </Typography>
      </Stack>
      <FormActionBar
        primaryLabel={translate.get('financial.confirm')}
        primaryIcon={CheckRounded}
        onPrimary={() => close(true)}
        onSecondary={() => close(false)}
      />
    </>
  )
}

ConfirmWithdrawalSheet.show = async (navigator: AppNavigator, withdrawal: ConfirmWithdrawalSheetProps) =>
  (await navigator.push<boolean>(() => <ConfirmWithdrawalSheet {...withdrawal} />, { kind: 'sheet' })) ===
  true
