import CheckRounded from '@mui/icons-material/CheckRounded'
import CloseRounded from '@mui/icons-material/CloseRounded'
import CloudOffRounded from '@mui/icons-material/CloudOffRounded'
import ReceiptLongOutlined from '@mui/icons-material/ReceiptLongOutlined'
import RefreshRounded from '@mui/icons-material/RefreshRounded'
import ScheduleRounded from '@mui/icons-material/ScheduleRounded'
import { Button, Stack, type SvgIcon, Typography } from '@mui/material'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import { hasFailed, isMoving, type PaymentSnapshot } from '@/domain/payments/payment_snapshot'
import { useClose } from '@/platform/navigation/navigator_view'
import { useCubitState, useOwned } from '@/platform/state_holders/hooks'
import { AppFeedback } from '@/presentation/shared/feedback/app_feedback'
import { AppShimmer, AppShimmerPlaceholder } from '@/presentation/shared/feedback/app_shimmer'
import { IconBadge } from '@/presentation/shared/feedback/icon_badge'
import { AppFormCard } from '@/presentation/shared/forms/app_form_card'
import { FormActionBar } from '@/presentation/shared/forms/form_action_bar'
import { AppScaffold } from '@/presentation/shared/layout/app_scaffold'
import { useLoadInFront } from '@/presentation/shared/lists/use_load_in_front'
import { useRechecks } from '@/presentation/shared/lists/use_rechecks'
import { walletMoney } from '@/presentation/shared/money/wallet_money'
import { WalletPageContent } from '@/presentation/shared/money/wallet_page_content'
import { useNotices } from '@/presentation/shared/notices/use_notices'
import type { PaymentReceiptCubit } from './payment_receipt_cubit'

interface PaymentReceiptPageProps {
  title: TextKey
  createCubit: () => PaymentReceiptCubit
  /** Opens the order, where the user can continue an unfinished payment. */
  onOpenOrder?: () => void
}

/** Shows the state of a payment, and checks it regularly while the payment is in progress. */
export function PaymentReceiptPage({ title, createCubit, onOpenOrder }: PaymentReceiptPageProps) {
  const translate = useTranslate()
  const close = useClose()
  const cubit = useOwned(createCubit)
  const { payment, isLoading, failure } = useCubitState(cubit)
  useNotices(cubit)
  useLoadInFront(cubit.refresh)
  useRechecks(payment && isMoving(payment) && !failure ? cubit.refresh : null, {
    every: cubit.pause,
    most: 12,
  })

  /** Returns the main button for the payment's state: to close the page, to open the order, or to check again. */
  const nextStep = () => {
    if (payment?.status === 'paid' || (payment && hasFailed(payment) && !onOpenOrder))
      return {
        primaryLabel: translate.get('label.close'),
        primaryIcon: CheckRounded,
        onPrimary: () => close(),
        showSecondary: false,
      }
    return payment && hasFailed(payment)
      ? {
          primaryLabel: translate.get('label.workspace_orders'),
          primaryIcon: ReceiptLongOutlined,
          onPrimary: onOpenOrder,
        }
      : {
          primaryLabel: translate.get('wallet.check_payment_status'),
          primaryIcon: RefreshRounded,
          onPrimary: cubit.checkNow,
        }
  }
  return (
    <AppScaffold
      title={translate.get(title)}
      bottom={<FormActionBar {...nextStep()} onSecondary={() => close()} busy={isLoading} stackWhenNarrow />}
    >
      <WalletPageContent onRefresh={cubit.checkNow}>
        {payment && <Receipt payment={payment} />}
        {payment && failure && (
          <Typography role="alert" color="error" align="center">
            {translate.explain(failure)}
          </Typography>
        )}
        {payment && isMoving(payment) && onOpenOrder && (
          <Button onClick={onOpenOrder}>{translate.get('label.workspace_orders')}</Button>
        )}
        {!payment &&
          (failure ? (
            <AppFeedback
              icon={CloudOffRounded}
              title={translate.get('wallet.payment_unavailable')}
              message={translate.explain(failure)}
            />
          ) : (
            <AppShimmer>
              <AppShimmerPlaceholder height={280} radius={20} />
            </AppShimmer>
          ))}
      </WalletPageContent>
    </AppScaffold>
  )
}

function Receipt({ payment }: { payment: PaymentSnapshot }) {
  const translate = useTranslate()
  const { status, amount, refId } = payment
  return (
    <AppFormCard>
      <Stack
        role="status"
        sx={{ alignItems: 'center', gap: '12px', paddingBlock: '16px', textAlign: 'center' }}
      >
        <IconBadge
          icon={iconOf(payment)}
          size={80}
          iconSize={44}
          sx={({ roles }) =>
            status === 'paid'
              ? {}
              : { backgroundColor: roles.secondaryContainer, color: roles.onSecondaryContainer }
          }
        />
        <Typography variant="titleLarge" component="h2">
          {translate.get(`commerce.payment.${status}`)}
        </Typography>
        <Typography sx={({ roles }) => ({ color: roles.onSurfaceVariant })}>
          {translate.get(hintOf(payment))}
        </Typography>
        {amount !== null && (
          <Typography variant="headlineSmall" component="p">
            {walletMoney(translate, amount)}
          </Typography>
        )}
        {refId !== null && (
          <Typography sx={{ userSelect: 'text' }}>
            {translate.get('financial.reference_number')}: <bdi>{refId}</bdi>
          </Typography>
        )}
      </Stack>
    </AppFormCard>
  )
}

function iconOf(payment: PaymentSnapshot): typeof SvgIcon {
  if (payment.status === 'paid') return CheckRounded
  return hasFailed(payment) ? CloseRounded : ScheduleRounded
}

function hintOf(payment: PaymentSnapshot): TextKey {
  const isTopUp = payment.source === null
  if (payment.status === 'paid')
    return isTopUp ? 'wallet.payment_success_hint' : 'payment.purchase_success_hint'
  if (hasFailed(payment)) return isTopUp ? 'wallet.payment_failure_hint' : 'payment.purchase_failure_hint'
  return isMoving(payment) ? 'wallet.payment_waiting_hint' : 'wallet.payment_review_status'
}
