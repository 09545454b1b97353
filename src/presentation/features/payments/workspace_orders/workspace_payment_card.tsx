import ReceiptLongOutlined from '@mui/icons-material/ReceiptLongOutlined'
import { Typography } from '@mui/material'
import { useEffect } from 'react'
import { localDigits } from '@/core/formats/local_digits'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import { isPending, type WorkspaceOrder } from '@/domain/workspace/workspace_order'
import { OrderCard } from '@/presentation/shared/money/order_card'
import { displayStatus, isPayable, periodOf, secondsLeft, statusLabelOf } from './order_display'
import { useNow } from './use_now'

interface WorkspacePaymentCardProps {
  order: WorkspaceOrder
  isHighlighted: boolean
  isBusy: boolean
  /** Whether the order already has a payment page, to which the user can return. */
  canResume: boolean
  onPay: () => void
  onCancel: () => void
  /** Called once the deadline for the payment has passed. */
  onExpired: () => void
  /** Absent for an order without a payment. */
  onOpenReceipt?: () => void
}

/** An order for memberships, with buttons to pay for it, to cancel it, and to see its receipt. */
export function WorkspacePaymentCard({
  order,
  isHighlighted,
  isBusy,
  canResume,
  onPay,
  onCancel,
  onExpired,
  onOpenReceipt,
}: WorkspacePaymentCardProps) {
  const translate = useTranslate()
  const waits = isPending(order)
  const now = useNow(waits)
  const left = secondsLeft(order, now)
  const isOver = waits && left !== null && left < 0
  // biome-ignore lint/correctness/useExhaustiveDependencies: once, at the moment when the time runs out
  useEffect(() => {
    if (isOver) onExpired()
  }, [isOver])

  const canPay = isPayable(order, now, canResume)
  // While the payment is under review, the user has nothing to do, so the card shows no deadline.
  const awaitsPayer = waits && order.paymentState !== 'RequiresReview'
  return (
    <OrderCard
      name={translate.list(order.categoryNames) || translate.get('workspace.payment.workspace_order')}
      status={displayStatus(order)}
      statusText={translate.get(statusLabelOf(displayStatus(order)))}
      price={translate.get('label.amount_toman', { amount: order.finalAmount })}
      isBusy={isBusy}
      isHighlighted={isHighlighted}
      cancel={
        waits && { label: translate.get('label.cancel_order'), isDisabled: !order.canCancel, onTap: onCancel }
      }
      pay={waits && { label: translate.get('label.continue_payment'), isDisabled: !canPay, onTap: onPay }}
      more={
        onOpenReceipt && {
          icon: ReceiptLongOutlined,
          label: translate.get('purchases.payment_receipt'),
          onTap: onOpenReceipt,
        }
      }
    >
      {explanationsOf(order).map(({ text, isError }) => (
        <Typography key={text} variant="bodyMedium" color={isError ? 'error' : undefined}>
          {translate.get(text)}
        </Typography>
      ))}
      <Typography variant="bodyMedium">
        {translate.get('workspace.payment.period')} {translate.get(periodOf(order))}
      </Typography>
      {awaitsPayer && left !== null && left >= 0 && (
        <Typography variant="bodyMedium" role="timer">
          {translate.get('label.payment_deadline', {
            minutes: Math.floor(left / 60),
            seconds: localDigits(String(left % 60).padStart(2, '0'), translate.language),
          })}
        </Typography>
      )}
      {awaitsPayer && (canPay || order.paymentState === 'AwaitingPayment') && (
        <Typography variant="bodySmall" sx={({ roles }) => ({ color: roles.onSurfaceVariant })}>
          {translate.get(
            order.paymentState === 'AwaitingPayment'
              ? 'workspace.payment.awaiting_confirmation_hint'
              : 'label.payment_pending_hint',
          )}
        </Typography>
      )}
      {awaitsPayer && !canPay && (
        <Typography variant="bodyMedium" color="error">
          {translate.get('label.payment_deadline_expired')}
        </Typography>
      )}
    </OrderCard>
  )
}

/** Explains what has happened to the last payment of an order that still has to be paid. */
function explanationsOf(order: WorkspaceOrder): { text: TextKey; isError: boolean }[] {
  if (!isPending(order)) return []
  switch (order.paymentState) {
    case 'RequiresReview':
      return [{ text: 'workspace.payment_requires_review', isError: true }]
    case 'Failed':
      return [{ text: 'workspace.payment.previous_attempt_failed', isError: false }]
    case 'Cancelled':
      return [{ text: 'workspace.payment.previous_attempt_cancelled', isError: false }]
    default:
      return []
  }
}
