import AccountBalanceOutlined from '@mui/icons-material/AccountBalanceOutlined'
import CheckRounded from '@mui/icons-material/CheckRounded'
import { Button, Stack, Typography } from '@mui/material'
import { type ReactNode, useState } from 'react'
import { SnackBarHelper } from '@/core/helpers/snack_bar_helper'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import { rialFromToman } from '@/domain/payments/rial'
import { isVerifiedBank } from '@/domain/wallet/financial_bank_account'
import type { WalletWithdrawal } from '@/domain/wallet/wallet_withdrawal'
import { useBlocState, useOwned } from '@/platform/bloc/hooks'
import { useClose, useNavigator } from '@/platform/navigation/navigator_view'
import { useChoice } from '@/platform/navigation/use_choice'
import { ConfirmationDialog } from '@/presentation/shared/dialogs/confirmation_dialog'
import { AppForm, useAppForm } from '@/presentation/shared/forms/app_form'
import { AppFormCard } from '@/presentation/shared/forms/app_form_card'
import { AppPickerField } from '@/presentation/shared/forms/app_picker_field'
import { AppTextField } from '@/presentation/shared/forms/app_text_field'
import { FormActionBar } from '@/presentation/shared/forms/form_action_bar'
import { WholeAmountFormatter } from '@/presentation/shared/forms/whole_amount_formatter'
import { useRechecks } from '@/presentation/shared/lists/use_rechecks'
import { walletMoney } from '@/presentation/shared/money/wallet_money'
import { FinancialPage } from '../shared/financial_page'
import { statusText } from '../shared/wallet_status_badge'
import { BankChoiceSheet } from './bank_choice_sheet'
import { ConfirmWithdrawalSheet } from './confirm_withdrawal_sheet'
import type { WithdrawalCubit } from './withdrawal_cubit'

interface WithdrawalPageProps {
  createCubit: () => WithdrawalCubit
  /** Ends when the details are closed. */
  openDetails: (withdrawalId: string) => Promise<unknown>
  openBanks: () => void
  /** Leads to the national ID: to write it down, or to prove it. */
  openIdentity: (isMissing: boolean) => void
}

/** Sends earnings to a verified bank account, and leads to whatever that still needs. */
export function WithdrawalPage({ createCubit, openDetails, openBanks, openIdentity }: WithdrawalPageProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const close = useClose()
  const cubit = useOwned(createCubit)
  const { known, isBusy } = useBlocState(cubit)
  const { identity, policy, balance, interrupted } = known
  useRechecks(cubit.isLocked ? cubit.load : null, { every: 5000, most: 30 })

  const form = useAppForm()
  const [formatter] = useState(() => new WholeAmountFormatter(translate.language, 15))
  const [typed, setTyped] = useState('')
  const [chosenId, setChosenId] = useState<string | null>(null)
  const [isConfirming, setConfirming] = useState(false)

  const unknown = interrupted?.unknown ?? null
  const shown = policy?.active ?? interrupted?.found ?? null
  const banks = known.banks?.filter(isVerifiedBank) ?? []
  const onlyBank = unknown === null && banks.length === 1 ? banks[0] : undefined
  const bank = banks.find(({ id }) => id === (unknown?.resourceId ?? chosenId)) ?? onlyBank
  const chooseBank = useChoice(
    () => BankChoiceSheet.show(navigator, { banks, selectedId: bank?.id ?? null }),
    setChosenId,
  )

  const showDetails = async ({ id }: WalletWithdrawal) => {
    await openDetails(id)
    cubit.acknowledge()
  }
  const boundsMessage = () =>
    policy
      ? translate.get('financial.withdrawal_bounds_message', {
          min: walletMoney(translate, policy.minimumRial),
          max: walletMoney(translate, policy.maximumRial),
        })
      : null
  const warn = (message: string) => SnackBarHelper.show(message, { type: 'warning' })

  const submit = async () => {
    if (isConfirming || isBusy || !policy || (!unknown && !form.validate())) return
    if (!bank) return warn(translate.get('financial.select_bank'))
    const amountRial = unknown?.amountRial ?? rialFromToman(typed)
    if (amountRial === null) return
    if (amountRial < policy.minimumRial || amountRial > policy.maximumRial) return warn(boundsMessage() ?? '')
    setConfirming(true)
    const isConfirmed = await ConfirmWithdrawalSheet.show(navigator, { amountRial, bank })
    setConfirming(false)
    if (!isConfirmed) return
    const made = await cubit.withdraw({ bank, amountRial, resumedKey: unknown?.key })
    if (made) await showDetails(made.withdrawal)
  }
  const giveUp = async (key: string) => {
    const confirmed = await ConfirmationDialog.show(navigator, {
      title: 'financial.give_up_withdrawal',
      message: 'financial.give_up_withdrawal_hint',
      confirm: 'financial.confirm',
      cancel: 'financial.close',
    })
    if (confirmed) await cubit.giveUp(key)
  }

  /** What stands in the way, or the form; with what can be done about it. */
  const situation = (): { content: ReactNode; label: TextKey; onPrimary?: () => void } => {
    if (shown) {
      const isRecovered = shown.id === interrupted?.found?.id
      return {
        content: (
          <AppFormCard>
            <Typography variant="titleMedium" component="h2">
              {translate.get(isRecovered ? 'financial.withdrawal_recovered' : 'financial.active_withdrawal')}
            </Typography>
            <Typography variant="headlineSmall" component="p" sx={{ marginBlock: '8px' }}>
              {walletMoney(translate, shown.amountRial)}
            </Typography>
            <Typography>{statusText(translate, shown.status)}</Typography>
          </AppFormCard>
        ),
        label: 'financial.view_withdrawal',
        onPrimary: () => void showDetails(shown),
      }
    }
    const note = (text: TextKey) => (
      <AppFormCard>
        <Typography>{translate.get(text)}</Typography>
      </AppFormCard>
    )
    const isUnavailable = policy?.isEnabled === false || identity?.isEnabled === false
    const mayGoOn = policy?.isEnabled === true && !isUnavailable
    if (isUnavailable) return { content: note('financial.unavailable'), label: 'financial.continue' }
    if (!identity?.isVerified) {
      return {
        content: note('financial.identity_required'),
        label: 'financial.complete_identity',
        onPrimary: mayGoOn ? () => openIdentity(!identity?.maskedNationalId) : undefined,
      }
    }
    if (banks.length === 0 && !unknown) {
      return {
        content: note('financial.verified_bank_required'),
        label: 'financial.bank_accounts',
        onPrimary: mayGoOn ? openBanks : undefined,
      }
    }
    return {
      content: unknown ? (
        <AppFormCard>
          <Stack spacing="8px" sx={{ alignItems: 'start' }}>
            <Typography>{translate.get('financial.withdrawal_unregistered_attempt')}</Typography>
            {unknown.amountRial !== null && (
              <Typography variant="headlineSmall" component="p">
                {walletMoney(translate, unknown.amountRial)}
              </Typography>
            )}
            <Typography>{bank ? bank.label : translate.get('financial.bank_unavailable')}</Typography>
            <Button variant="outlined" disabled={isBusy} onClick={() => giveUp(unknown.key)}>
              {translate.get('financial.give_up_withdrawal')}
            </Button>
          </Stack>
        </AppFormCard>
      ) : (
        <AppFormCard>
          <AppForm form={form} onSubmitted={submit}>
            <Stack spacing="16px">
              {balance && (
                <Typography>
                  {translate.get('financial.withdrawable_balance')}:{' '}
                  <strong>{walletMoney(translate, balance.availableRial)}</strong>
                </Typography>
              )}
              <AppTextField
                label={translate.get('financial.amount_toman')}
                value={typed}
                onChanged={setTyped}
                validate={(text) => (rialFromToman(text) === null ? 'payment.invalid_amount' : null)}
                enabled={!isBusy}
                formatter={formatter}
                inputMode="numeric"
                autoComplete="off"
              />
              <AppPickerField
                aria-haspopup="dialog"
                label={translate.get('financial.bank_accounts')}
                valueText={bank && `${bank.label} · \u2066${bank.maskedIban}\u2069`}
                hint={translate.get('financial.select_bank')}
                leadingIcon={AccountBalanceOutlined}
                enabled={!isBusy}
                onTap={chooseBank}
              />
            </Stack>
          </AppForm>
        </AppFormCard>
      ),
      label: 'financial.continue',
      // Who does not know what became of an earlier request must not begin another one.
      onPrimary: mayGoOn && interrupted && !cubit.isLocked && (bank || !unknown) ? submit : undefined,
    }
  }
  const { content, label, onPrimary } = situation()
  return (
    <FinancialPage
      cubit={cubit}
      title="financial.request_withdrawal"
      explain={({ messageKey }) => (messageKey === 'financial.withdrawal_bounds' ? boundsMessage() : null)}
      bottom={
        <FormActionBar
          primaryLabel={translate.get(label)}
          primaryIcon={CheckRounded}
          onPrimary={onPrimary}
          onSecondary={() => close()}
          busy={isBusy}
        />
      }
    >
      {content}
      {label === 'financial.continue' && onPrimary && (
        <Typography variant="bodyMedium" sx={({ roles }) => ({ color: roles.onSurfaceVariant })}>
          {translate.get('financial.withdrawal_hint')}
        </Typography>
      )}
    </FinancialPage>
  )
}
