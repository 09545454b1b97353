import AccountBalanceOutlined from '@mui/icons-material/AccountBalanceOutlined'
import AccountBalanceWalletOutlined from '@mui/icons-material/AccountBalanceWalletOutlined'
import CalendarMonthRounded from '@mui/icons-material/CalendarMonthRounded'
import CheckRounded from '@mui/icons-material/CheckRounded'
import CloseRounded from '@mui/icons-material/CloseRounded'
import CloudOffRounded from '@mui/icons-material/CloudOffRounded'
import EditRounded from '@mui/icons-material/EditRounded'
import HistoryRounded from '@mui/icons-material/HistoryRounded'
import PersonOutlineRounded from '@mui/icons-material/PersonOutlineRounded'
import RefreshRounded from '@mui/icons-material/RefreshRounded'
import ShieldOutlined from '@mui/icons-material/ShieldOutlined'
import VerifiedRounded from '@mui/icons-material/VerifiedRounded'
import VerifiedUserOutlined from '@mui/icons-material/VerifiedUserOutlined'
import { Button, IconButton, Stack, Tooltip, Typography } from '@mui/material'
import { type ComponentProps, useState } from 'react'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import type { FinancialBankAccount } from '@/domain/wallet/financial_bank_account'
import type { FinancialVerificationRequest } from '@/domain/wallet/financial_verification_request'
import { useHasStayed } from '@/platform/navigation/in_sight'
import { useClose } from '@/platform/navigation/navigator_view'
import { useCubitState, useOwned } from '@/platform/state_holders/hooks'
import { useCloseWhen } from '@/presentation/shared/dialogs/use_close_when'
import { AppFeedback } from '@/presentation/shared/feedback/app_feedback'
import { IconBadge } from '@/presentation/shared/feedback/icon_badge'
import { AppFormCard } from '@/presentation/shared/forms/app_form_card'
import { FormActionBar } from '@/presentation/shared/forms/form_action_bar'
import { useRechecks } from '@/presentation/shared/lists/use_rechecks'
import { walletMoney } from '@/presentation/shared/money/wallet_money'
import { FinancialPage } from '../shared/financial_page'
import { statusText } from '../shared/wallet_status_badge'
import type { FinancialVerificationCubit } from './financial_verification_cubit'
import { awaitsInquiry, bankOf, requestOf, stepOf, type VerificationKnown } from './verification_step'

interface FinancialVerificationPageProps {
  createCubit: () => FinancialVerificationCubit
  /** The bank account to verify, as it was when the page was opened; null for the national ID. */
  bank: { readonly id: string; readonly label?: string; readonly maskedIban?: string } | null
  /** Opens the personal details. Resolves when they are closed. */
  openProfile: () => Promise<unknown>
  /** Opens the same page for the national ID. */
  openIdentity: () => void
  openHistory: () => void
  /** Opens the form of the bank account, so that the user can correct it. */
  editBank: (bank: FinancialBankAccount) => void
}

/** Verifies, with a paid inquiry, that a national ID or a bank account belongs to the user. */
export function FinancialVerificationPage({
  createCubit,
  bank,
  openProfile,
  openIdentity,
  openHistory,
  editBank,
}: FinancialVerificationPageProps) {
  const translate = useTranslate()
  const close = useClose()
  const hasStayed = useHasStayed()
  const cubit = useOwned(createCubit)
  const { known, isBusy, isLoading, failure } = useCubitState(cubit)
  const bankAccountId = bank?.id ?? null
  const step = stepOf(known, bankAccountId)
  useRechecks(awaitsInquiry(known) ? cubit.load : null, { every: 5000, most: 24 })

  // Users who come back from their details with a verified ID have nothing left to do here.
  const [hasLeftForProfile, setLeftForProfile] = useState(false)
  useCloseWhen(hasLeftForProfile && bank === null && step.name === 'verified')
  const completeProfile = async () => {
    await openProfile()
    setLeftForProfile(true)
  }

  // Details that did not match have to be corrected first: another inquiry would have the same result.
  const account = bankOf(known, bankAccountId)
  const correct = () => (account ? editBank(account) : openProfile())

  const { identity } = known
  const fee =
    requestOf(known, bankAccountId)?.feeRial ??
    (bank ? identity?.bankAccountFeeRial : identity?.identityFeeRial)
  const money = fee === undefined ? '' : walletMoney(translate, fee)

  const actions = (): ComponentProps<typeof FormActionBar> => {
    const closing = {
      onPrimary: () => close(),
      primaryLabel: translate.get('label.close'),
      showSecondary: false,
    }
    switch (step.name) {
      case 'bank_gone':
        return { ...closing, primaryIcon: CloseRounded }
      case 'verified':
        return { ...closing, primaryIcon: CheckRounded }
      case 'unknown':
      case 'unavailable':
        return {
          primaryLabel: translate.get('label.try_again'),
          primaryIcon: RefreshRounded,
          onPrimary: cubit.load,
          busy: isLoading,
        }
      case 'identity':
        return {
          primaryLabel: translate.get(
            step.isMissing ? 'financial.complete_identity' : 'financial.verify_national_id',
          ),
          primaryIcon: PersonOutlineRounded,
          onPrimary: step.isMissing ? completeProfile : openIdentity,
        }
      case 'birth_date':
        return {
          primaryLabel: translate.get('financial.complete_birth_date'),
          primaryIcon: CalendarMonthRounded,
          onPrimary: completeProfile,
        }
      case 'pay':
        return {
          primaryLabel: translate.get('financial.pay_and_verify', { amount: money }),
          primaryIcon: AccountBalanceWalletOutlined,
          onPrimary: () => void cubit.pay(step.request, hasStayed),
        }
      case 'retry':
        return {
          primaryLabel: translate.get('financial.retry_inquiry'),
          primaryIcon: VerifiedUserOutlined,
          onPrimary: () => void cubit.retry(step.request),
        }
      case 'wait':
        return { primaryLabel: requestText(step.request), primaryIcon: VerifiedUserOutlined }
      case 'start':
        return {
          primaryLabel: translate.get('financial.begin_verification'),
          primaryIcon: VerifiedUserOutlined,
          // If loading has failed, an earlier request may not be known here. The user must not make it a second time.
          onPrimary: failure ? undefined : cubit.start,
        }
    }
  }
  const requestText = (request: FinancialVerificationRequest) =>
    request.status === 'AwaitingPayment' && known.requests?.paid.has(request.id)
      ? translate.get('financial.fee_paid_waiting')
      : statusText(translate, request.status)

  return (
    <FinancialPage
      cubit={cubit}
      title={bank ? 'financial.verify_bank' : 'financial.verify_national_id'}
      actions={
        !bank && (
          <Tooltip title={translate.get('financial.identity_history')}>
            <IconButton onClick={openHistory}>
              <HistoryRounded />
            </IconButton>
          </Tooltip>
        )
      }
      bottom={<FormActionBar busy={isBusy} onSecondary={() => close()} stackWhenNarrow {...actions()} />}
    >
      {step.name === 'unknown' || step.name === 'bank_gone' ? (
        <AppFeedback
          icon={step.name === 'bank_gone' ? AccountBalanceOutlined : CloudOffRounded}
          title={
            step.name === 'bank_gone'
              ? translate.get('financial.bank_unavailable')
              : (bank?.label ?? translate.get('payment.load_failed'))
          }
          message={bank?.maskedIban}
        />
      ) : (
        <>
          <StatusCard known={known} bankAccountId={bankAccountId} isVerified={step.name === 'verified'} />
          {bank && step.name === 'identity' && (
            <NoteCard
              title="financial.bank_identity_prerequisite"
              text="financial.bank_identity_prerequisite_hint"
            />
          )}
          {step.name === 'birth_date' && <NoteCard text="financial.birth_date_required" />}
          {step.name === 'unavailable' && (
            <Typography align="center">{translate.get('financial.unavailable')}</Typography>
          )}
          {['start', 'pay', 'retry', 'wait'].includes(step.name) && (
            <>
              <RequestCard
                known={known}
                bankAccountId={bankAccountId}
                describe={requestText}
                onCorrect={correct}
              />
              <div>
                <Typography sx={{ fontWeight: 600 }}>
                  {translate.get('financial.verification_fee')}: {money}
                </Typography>
                <Typography variant="bodyMedium" sx={({ roles }) => ({ color: roles.onSurfaceVariant })}>
                  {translate.get('financial.fee_terms')}
                </Typography>
              </div>
            </>
          )}
        </>
      )}
    </FinancialPage>
  )
}

interface KnownProps {
  known: Partial<VerificationKnown>
  bankAccountId: string | null
}

function StatusCard({ known, bankAccountId, isVerified }: KnownProps & { isVerified: boolean }) {
  const translate = useTranslate()
  const bank = bankOf(known, bankAccountId)
  const target = bank ? bank.maskedIban : known.identity?.maskedNationalId
  return (
    <AppFormCard>
      <Stack sx={{ alignItems: 'center', gap: '8px', textAlign: 'center' }}>
        <IconBadge
          icon={isVerified ? VerifiedRounded : ShieldOutlined}
          size={72}
          iconSize={36}
          sx={({ roles }) =>
            isVerified ? {} : { backgroundColor: roles.secondaryContainer, color: roles.onSecondaryContainer }
          }
        />
        <Typography variant="titleLarge" component="h2">
          {translate.get(isVerified ? 'financial.status.Verified' : 'financial.status.Unverified')}
        </Typography>
        <Typography sx={{ overflowWrap: 'anywhere' }}>
          {target ? <bdi dir="ltr">{target}</bdi> : translate.get('financial.enter_national_id_in_profile')}
        </Typography>
        {!bank && known.identity?.maskedMobile && (
          <Typography>
            <bdi dir="ltr">{known.identity.maskedMobile}</bdi>
          </Typography>
        )}
        <Typography variant="bodyMedium" sx={({ roles }) => ({ color: roles.onSurfaceVariant })}>
          {translate.get(bank ? 'financial.bank_hint' : 'financial.identity_hint')}
        </Typography>
      </Stack>
    </AppFormCard>
  )
}

/** Shows the status or the result of the last inquiry. */
function RequestCard({
  known,
  bankAccountId,
  describe,
  onCorrect,
}: KnownProps & {
  describe: (request: FinancialVerificationRequest) => string
  onCorrect: () => void
}) {
  const translate = useTranslate()
  const request = requestOf(known, bankAccountId)
  if (!request) return null
  const hint = hintOf(request)
  return (
    <AppFormCard>
      <Typography variant="titleMedium" component="h3" role="status">
        {request.retryVersion === null
          ? describe(request)
          : translate.get('financial.inquiry_retry_required')}
      </Typography>
      {hint && <Typography variant="bodyMedium">{translate.get(hint)}</Typography>}
      {request.status === 'NotMatched' && (
        <Button variant="outlined" startIcon={<EditRounded />} onClick={onCorrect} sx={{ marginTop: '12px' }}>
          {translate.get(bankAccountId ? 'financial.edit_bank' : 'financial.correct_details')}
        </Button>
      )}
    </AppFormCard>
  )
}

function hintOf({ status }: FinancialVerificationRequest): TextKey | null {
  switch (status) {
    case 'NotMatched':
      return 'financial.verification_not_matched'
    case 'Cancelled':
    case 'Expired':
      return 'financial.verification_cancelled_hint'
    case 'RefundPending':
    case 'Refunded':
      return 'financial.verification_refund_hint'
    default:
      return null
  }
}

function NoteCard({ title, text }: { title?: TextKey; text: TextKey }) {
  const translate = useTranslate()
  return (
    <AppFormCard>
      {title && (
        <Typography variant="titleMedium" component="h3">
          {translate.get(title)}
        </Typography>
      )}
      <Typography variant="bodyMedium">{translate.get(text)}</Typography>
    </AppFormCard>
  )
}
