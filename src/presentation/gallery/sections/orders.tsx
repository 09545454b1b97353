/*
 * Draws one order card for each status, with made-up name and price, to compare how the card looks
 * in each of them. The status alone decides which actions a card gets and whether it is busy or
 * highlighted.
 */
import ReceiptLongOutlined from '@mui/icons-material/ReceiptLongOutlined'
import { Stack, Typography } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import { OrderCard } from '@/presentation/shared/money/order_card'
import type { GallerySection } from '../section'

/**
 * Each name is the key, the status and the visible text of its card, so it must be unique.
 */
const statuses = ['PendingPayment', 'Verifying', 'Succeeded', 'Expired', 'Cancelled', 'Failed', 'Refunded']

/**
 * "PendingPayment" can be cancelled and paid, "Verifying" can be paid but is busy, and "Succeeded"
 * is highlighted. For the rest, `cancel` and `pay` are false, which leaves them only the receipt
 * action.
 */
function Orders() {
  const translate = useTranslate()
  return (
    <Stack spacing="12px">
      {statuses.map((status) => (
        <OrderCard
          key={status}
          name="قدرت، سه روز در هفته"
          status={status}
          statusText={status}
          price={translate.get('wallet.money', { amount: 450_000 })}
          isBusy={status === 'Verifying'}
          isHighlighted={status === 'Succeeded'}
          cancel={
            status === 'PendingPayment' && { label: translate.get('label.cancel_order'), onTap: () => {} }
          }
          pay={
            (status === 'PendingPayment' || status === 'Verifying') && {
              label: translate.get('label.continue_payment'),
              onTap: () => {},
            }
          }
          more={{
            icon: ReceiptLongOutlined,
            label: translate.get('purchases.payment_receipt'),
            onTap: () => {},
          }}
        >
          <Typography variant="bodyMedium">2026/12/31</Typography>
        </OrderCard>
      ))}
    </Stack>
  )
}

export const section: GallerySection = { title: 'Orders', examples: { orders: Orders } }
