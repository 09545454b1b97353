import CancelOutlined from '@mui/icons-material/CancelOutlined'
import PaymentRounded from '@mui/icons-material/PaymentRounded'
import ReceiptLongOutlined from '@mui/icons-material/ReceiptLongOutlined'
import { Box, Button, Typography } from '@mui/material'
import { useEffect } from 'react'
import { localDigits } from '@/core/formats/local_digits'
import type { TextKey } from '@/core/texts/text_table'
import { useTranslate } from '@/core/texts/translate'
import { atMostLines } from '@/core/theme/at_most_lines'
import { withAlpha } from '@/core/theme/colors'
import { isPending, type WorkspaceOrder } from '@/domain/workspace/workspace_order'
import { BusyIcon } from '@/presentation/shared/feedback/busy_icon'
import { displayStatus, isPayable, lookOf, periodOf, secondsLeft } from './order_display'
import { useNow } from './use_now'

interface WorkspacePaymentCardProps {
  order: WorkspaceOrder
  isHighlighted: boolean
  isBusy: boolean
  /** A page on which it can be paid is open already. */
  canResume: boolean
  onPay: () => void
  onCancel: () => void
  /** Its time has run out while it was on screen. */
  onExpired: () => void
  /** Absent for an order without a payment. */
  onOpenReceipt?: () => void
}

/** An order of memberships, with what can be done about it. */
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
  // Then nothing is to be done, and nothing to be hurried.
  const awaitsPayer = waits && order.paymentState !== 'RequiresReview'
  return (
    <Box
      component="article"
      sx={({ roles }) => ({
        display: 'grid',
        gap: '8px',
        padding: '16px',
        borderRadius: '20px',
        backgroundColor: isHighlighted ? withAlpha(roles.primaryContainer, 0.35) : roles.surfaceContainerLow,
      })}
    >
      <Typography variant="titleMedium" component="h2" sx={titleStyle}>
        {translate.list(order.categoryNames) || translate.get('workspace.payment.workspace_order')}
      </Typography>
      <StatusTag status={displayStatus(order)} />
      {explanationsOf(order).map(({ text, isError }) => (
        <Typography key={text} variant="bodyMedium" color={isError ? 'error' : undefined}>
          {translate.get(text)}
        </Typography>
      ))}
      <Typography variant="bodyMedium">
        {translate.get('workspace.payment.period')} {translate.get(periodOf(order))}
      </Typography>
      <Typography variant="bodyMedium">
        {translate.get('label.amount_toman', { amount: order.finalAmount })}
      </Typography>
      {awaitsPayer && left !== null && left >= 0 && (
        <Typography variant="bodyMedium" role="timer" sx={{ fontVariantNumeric: 'tabular-nums' }}>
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
      {waits && (
        <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: '8px', '& > *': { flex: '1 1 8.75rem' } }}>
          <Button
            variant="outlined"
            startIcon={<CancelOutlined />}
            disabled={isBusy || !order.canCancel}
            onClick={onCancel}
          >
            {translate.get('label.cancel_order')}
          </Button>
          <Button
            variant="filled"
            startIcon={<BusyIcon icon={PaymentRounded} isBusy={isBusy} />}
            disabled={isBusy || !canPay}
            onClick={onPay}
          >
            {translate.get('label.continue_payment')}
          </Button>
        </Box>
      )}
      {onOpenReceipt && (
        <Button startIcon={<ReceiptLongOutlined />} onClick={onOpenReceipt} sx={{ justifySelf: 'start' }}>
          {translate.get('purchases.payment_receipt')}
        </Button>
      )}
    </Box>
  )
}

const titleStyle = {
  ...atMostLines(2),
  fontWeight: 700,
} as const

/** What has happened to the payment of an order that still waits for one. */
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

function StatusTag({ status }: { status: string }) {
  const translate = useTranslate()
  const { label, color } = lookOf(status)
  return (
    <Box
      sx={(theme) => ({
        justifySelf: 'start',
        padding: '4px 10px',
        border: `1px solid ${withAlpha(color(theme), 0.35)}`,
        borderRadius: '999px',
        backgroundColor: withAlpha(color(theme), 0.13),
      })}
    >
      <Typography
        variant="labelMedium"
        component="span"
        sx={(theme) => ({
          // A bright accent alone would be hard to read on a light page.
          color: `color-mix(in srgb, ${color(theme)} 60%, ${theme.roles.onSurface})`,
          fontWeight: 800,
        })}
      >
        {translate.get(label)}
      </Typography>
    </Box>
  )
}
