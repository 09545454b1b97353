import CheckRounded from '@mui/icons-material/CheckRounded'
import { Typography } from '@mui/material'
import { type ReactNode, useState } from 'react'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import { rialFromToman } from '@/domain/payments/rial'
import { isVerifiedBank } from '@/domain/wallet/financial_bank_account'
import type { WalletWithdrawal } from '@/domain/wallet/wallet_withdrawal'
import { useHasStayed } from '@/platform/navigation/in_sight'
import { useClose, useNavigator } from '@/platform/navigation/navigator_view'
import { useCubitState, useOwned } from '@/platform/state_holders/hooks'
import { ConfirmationDialog } from '@/presentation/shared/dialogs/confirmation_dialog'
import { SnackBarHelper } from '@/presentation/shared/feedback/snack_bar_helper'
import { useAppForm } from '@/presentation/shared/forms/app_form'
import { FormActionBar } from '@/presentation/shared/forms/form_action_bar'
import { useRechecks } from '@/presentation/shared/lists/use_rechecks'
import { walletMoney } from '@/presentation/shared/money/wallet_money'
import { FinancialPage } from '../shared/financial_page'
import { ConfirmWithdrawalSheet } from './confirm_withdrawal_sheet'
import { ActiveWithdrawalCard, ObstacleCard, UnknownWithdrawalCard } from './withdrawal_cards'
import type { WithdrawalCubit } from './withdrawal_cubit'
import { WithdrawalForm } from './withdrawal_form'

interface WithdrawalPageProps {
  createCubit: () => WithdrawalCubit
  /** Opens the details of a withdrawal. Resolves when they are closed. */
  openDetails: (withdrawalId: string) => Promise<unknown>
  openBanks: () => void
  /** Opens the page where the national ID can be entered (`isMissing`) or verified. */
  openIdentity: (isMissing: boolean) => void
}

/** The content of the page, and the label and action of its main button. */
interface Situation {
  content: ReactNode
  label: TextKey
  onPrimary?: () => void
}

/** Lets users withdraw earnings to a verified bank account, and opens the pages for what they still need. */
export function WithdrawalPage({ createCubit, openDetails, openBanks, openIdentity }: WithdrawalPageProps) {
  const translate = useTranslate()
  const navigator = useNavigator()
  const close = useClose()
  const hasStayed = useHasStayed()
  const cubit = useOwned(createCubit)
  const { known, isBusy } = useCubitState(cubit)
  const { identity, policy, balance, interrupted } = known
  useRechecks(cubit.isLocked ? cubit.load : null, { every: 5000, most: 30 })

  const form = useAppForm()
  const [amount, setAmount] = useState('')
  const [chosenId, setChosenId] = useState<string | null>(null)
  const [isConfirming, setConfirming] = useState(false)

  const unknown = interrupted?.unknown ?? null
  const banks = known.banks?.filter(isVerifiedBank) ?? []
  const onlyBank = unknown === null && banks.length === 1 ? banks[0] : undefined
  const bank = banks.find(({ id }) => id === (unknown?.resourceId ?? chosenId)) ?? onlyBank

  const showDetails = async ({ id }: WalletWithdrawal) => {
    await openDetails(id)
    cubit.acknowledge()
  }
  const explainBounds = () =>
    policy
      ? translate.get('financial.withdrawal_bounds_message', {
          min: walletMoney(translate, policy.minimumRial),
          max: walletMoney(translate, policy.maximumRial),
        })
      : translate.get('financial.withdrawal_bounds')
  const warn = (message: string) => SnackBarHelper.show(message, { type: 'warning' })

  const submit = async () => {
    if (isConfirming || isBusy || !policy || (!unknown && !form.validate())) return
    if (!bank) return warn(translate.get('financial.select_bank'))
    const amountRial = unknown?.amountRial ?? rialFromToman(amount)
    if (amountRial === null) return
    if (amountRial < policy.minimumRial || amountRial > policy.maximumRial) return warn(explainBounds())
    setConfirming(true)
    const isConfirmed = await ConfirmWithdrawalSheet.show(navigator, { amountRial, bank })
    setConfirming(false)
    if (!isConfirmed) return
    const made = await cubit.withdraw({ bank, amountRial, resumedKey: unknown?.key })
    if (made && hasStayed()) await showDetails(made.withdrawal)
  }
  const giveUp = async (key: string) => {
    const isConfirmed = await ConfirmationDialog.show(navigator, {
      title: 'financial.give_up_withdrawal',
      message: 'financial.give_up_withdrawal_hint',
      confirm: 'financial.confirm',
      cancel: 'label.close',
    })
    if (isConfirmed) await cubit.giveUp(key)
  }

  const situation = (): Situation => {
    const shown = policy?.active ?? interrupted?.found
    if (shown) {
      const isRecovered = shown.id === interrupted?.found?.id
      return {
        content: <ActiveWithdrawalCard withdrawal={shown} isRecovered={isRecovered} />,
        label: 'financial.view_withdrawal',
        onPrimary: () => void showDetails(shown),
      }
    }
    if (policy?.isEnabled === false || identity?.isEnabled === false)
      return { content: <ObstacleCard text="financial.unavailable" />, label: 'label.continue' }
    // Without these data, the page must not ask for a verification that the user may have already. `FinancialPage`
    // shows the error.
    if (!identity || !known.banks) return { content: null, label: 'label.continue' }
    if (!identity.isVerified) {
      return {
        content: <ObstacleCard text="financial.identity_required" />,
        label: 'financial.complete_identity',
        onPrimary: policy && (() => openIdentity(!identity.maskedNationalId)),
      }
    }
    if (banks.length === 0 && !unknown) {
      return {
        content: <ObstacleCard text="financial.verified_bank_required" />,
        label: 'financial.bank_accounts',
        onPrimary: policy && openBanks,
      }
    }
    // While the result of an earlier request is unknown, the user must not make another one.
    const maySubmit = policy && interrupted && !cubit.isLocked && (bank || !unknown)
    const onPrimary = maySubmit ? submit : undefined
    return {
      content: unknown ? (
        <UnknownWithdrawalCard
          attempt={unknown}
          bank={bank}
          enabled={!isBusy}
          onGiveUp={() => giveUp(unknown.key)}
        />
      ) : (
        <WithdrawalForm
          form={form}
          balance={balance}
          amount={amount}
          onAmountChanged={setAmount}
          banks={banks}
          bank={bank}
          onBankChosen={setChosenId}
          enabled={!isBusy}
          onSubmitted={onPrimary}
        />
      ),
      label: 'label.continue',
      onPrimary,
    }
  }
  const { content, label, onPrimary } = situation()
  return (
    <FinancialPage
      cubit={cubit}
      title="financial.request_withdrawal"
      explain={({ messageKey }) => (messageKey === 'financial.withdrawal_bounds' ? explainBounds() : null)}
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
      {onPrimary === submit && (
        <Typography variant="bodyMedium" sx={({ roles }) => ({ color: roles.onSurfaceVariant })}>
          {translate.get('financial.withdrawal_hint')}
        </Typography>
      )}
    </FinancialPage>
  )
}
