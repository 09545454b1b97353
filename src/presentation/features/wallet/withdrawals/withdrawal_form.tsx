import AccountBalanceOutlined from '@mui/icons-material/AccountBalanceOutlined'
import { Stack, Typography } from '@mui/material'
import { useState } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { rialFromToman } from '@/domain/payments/rial'
import type { FinancialBankAccount } from '@/domain/wallet/financial_bank_account'
import type { WalletBalance } from '@/domain/wallet/wallet_balance'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { useChoice } from '@/platform/navigation/use_choice'
import { AppForm, type AppFormState } from '@/presentation/shared/forms/app_form'
import { AppFormCard } from '@/presentation/shared/forms/app_form_card'
import { AppPickerField } from '@/presentation/shared/forms/app_picker_field'
import { AppTextField } from '@/presentation/shared/forms/app_text_field'
import { WholeAmountFormatter } from '@/presentation/shared/forms/whole_amount_formatter'
import { walletMoney } from '@/presentation/shared/money/wallet_money'
import { BankChoiceSheet } from './bank_choice_sheet'

interface WithdrawalFormProps {
  form: AppFormState
  balance: WalletBalance | undefined
  /** In toman, as it is typed. */
  amount: string
  onAmountChanged: (amount: string) => void
  banks: readonly FinancialBankAccount[]
  bank: FinancialBankAccount | undefined
  onBankChosen: (id: string) => void
  enabled: boolean
  onSubmitted: (() => void) | undefined
}

/** The fields for the amount and the bank account. */
export function WithdrawalForm({
  form,
  balance,
  amount,
  onAmountChanged,
  banks,
  bank,
  onBankChosen,
  enabled,
  onSubmitted,
}: WithdrawalFormProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const [formatter] = useState(() => new WholeAmountFormatter(translate.language, 15))
  const bankLabel = translate.get('financial.bank_accounts')
  const chooseBank = useChoice(
    () => BankChoiceSheet.show(navigator, bankLabel, { banks, selectedId: bank?.id ?? null }),
    onBankChosen,
  )
  return (
    <AppFormCard>
      <AppForm form={form} onSubmitted={onSubmitted}>
        <Stack spacing="16px">
          {balance && (
            <Typography>
              {translate.get('financial.withdrawable_balance')}:{' '}
              <strong>{walletMoney(translate, balance.availableRial)}</strong>
            </Typography>
          )}
          <AppTextField
            label={translate.get('financial.amount_toman')}
            value={amount}
            onChanged={onAmountChanged}
            validate={(text) => (rialFromToman(text) === null ? 'payment.invalid_amount' : null)}
            enabled={enabled}
            formatter={formatter}
            inputMode="numeric"
            autoComplete="off"
          />
          <AppPickerField
            aria-haspopup="dialog"
            label={bankLabel}
            // The special characters keep the IBAN from left to right in every language.
            valueText={bank && `${bank.label} · \u2066${bank.maskedIban}\u2069`}
            hint={translate.get('financial.select_bank')}
            leadingIcon={AccountBalanceOutlined}
            enabled={enabled}
            onTap={chooseBank}
          />
        </Stack>
      </AppForm>
    </AppFormCard>
  )
}
