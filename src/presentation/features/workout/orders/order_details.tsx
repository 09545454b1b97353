import { Button, DialogActions, DialogContent, DialogTitle, Stack, Typography } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import type { WorkoutOrder } from '@/domain/workout/orders/workout_order'
import { useClose } from '@/platform/navigation/navigator_view'
import { AppFormCard } from '@/presentation/shared/forms/app_form_card'
import { WrittenText } from '@/presentation/shared/layout/written_text'
import { OrderShares } from './order_shares'
import { describePrice, failedAttemptText, orderStatusText } from './order_texts'

/** A dialog with details about the payment of an order. */
export function OrderDetails({ order }: { order: WorkoutOrder }) {
  const translate = useTranslate()
  const close = useClose()
  const failedAttempt = failedAttemptText(order)
  return (
    <>
      <DialogTitle>{translate.get('workout.order.details')}</DialogTitle>
      <DialogContent sx={{ width: 520, maxWidth: '100%' }}>
        <Stack spacing="12px">
          <WrittenText variant="titleMedium" component="p">
            {order.name}
          </WrittenText>
          <AppFormCard>
            <Typography variant="titleSmall" component="h3">
              {translate.get('workout.order.payment_details')}
            </Typography>
            <Typography>{describePrice(translate, order)}</Typography>
            <Typography>{translate.get(orderStatusText(order))}</Typography>
            {order.paymentReference && (
              <Typography sx={{ userSelect: 'text', overflowWrap: 'anywhere' }}>
                {translate.get('workout.order.reference')}: <bdi>{order.paymentReference}</bdi>
              </Typography>
            )}
            {failedAttempt && (
              <Typography>
                {translate.get('workout.order.last_attempt')}: {translate.get(failedAttempt)}
              </Typography>
            )}
          </AppFormCard>
          {order.commissionAmount !== null && (
            <AppFormCard>
              <Typography variant="titleSmall" component="h3">
                {translate.get('workout.order.financial_details')}
              </Typography>
              <OrderShares order={order} />
            </AppFormCard>
          )}
        </Stack>
      </DialogContent>
      <DialogActions>
        <Button onClick={() => close()}>{translate.get('label.back')}</Button>
      </DialogActions>
    </>
  )
}
