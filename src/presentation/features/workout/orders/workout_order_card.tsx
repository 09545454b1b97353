import AssignmentOutlined from '@mui/icons-material/AssignmentOutlined'
import InfoOutlined from '@mui/icons-material/InfoOutlined'
import ReceiptLongOutlined from '@mui/icons-material/ReceiptLongOutlined'
import { Box } from '@mui/material'
import { memo } from 'react'
import { useTranslate } from '@/core/texts/translate'
import type { WorkoutOrder } from '@/domain/workout/orders/workout_order'
import { OrderCard } from '@/presentation/shared/money/order_card'
import { assignmentStatusLabels } from '../shared/assignment_status_label'
import { AthleteOfCard } from '../shared/athlete_of_card'
import { WorkoutTag } from '../shared/workout_tag'
import { OrderShares } from './order_shares'
import { describePrice, failedAttemptText, orderStatusText } from './order_texts'

interface WorkoutOrderCardProps {
  order: WorkoutOrder
  isBusy: boolean
  showAthlete: boolean
  onOpen: (order: WorkoutOrder) => void
  onPay: (orderId: string) => void
  onCancel: (orderId: string) => void
}

/** An order for a program, with buttons to pay or cancel it. */
export const WorkoutOrderCard = memo(function WorkoutOrderCard({
  order,
  isBusy,
  showAthlete,
  onOpen,
  onPay,
  onCancel,
}: WorkoutOrderCardProps) {
  const translate = useTranslate()
  const { id, name, status, assignmentStatus, athleteId } = order
  const failedAttempt = failedAttemptText(order)
  const hasShares = order.commissionAmount !== null || order.coachNetAmount !== null
  const isUnpaid = status === 'PendingPayment'
  return (
    <OrderCard
      name={name}
      status={status}
      statusText={translate.get(orderStatusText(order))}
      price={describePrice(translate, order)}
      isBusy={isBusy}
      cancel={
        isUnpaid &&
        order.canCancel && { label: translate.get('workout.order.cancel'), onTap: () => onCancel(id) }
      }
      pay={
        isUnpaid &&
        order.canPay && { label: translate.get('workout.order.payment_continue'), onTap: () => onPay(id) }
      }
      more={{
        icon: ReceiptLongOutlined,
        label: translate.get('workout.order.details'),
        onTap: () => onOpen(order),
      }}
    >
      {showAthlete && athleteId && <AthleteOfCard userId={athleteId} />}
      {(assignmentStatus || failedAttempt) && (
        <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: '8px' }}>
          {assignmentStatus && (
            <WorkoutTag
              icon={AssignmentOutlined}
              text={translate.get(assignmentStatusLabels[assignmentStatus])}
            />
          )}
          {failedAttempt && (
            <WorkoutTag
              icon={InfoOutlined}
              text={translate.get(failedAttempt)}
              sx={({ roles }) => ({ backgroundColor: roles.errorContainer, color: roles.onErrorContainer })}
            />
          )}
        </Box>
      )}
      {hasShares && (
        <Box
          sx={({ roles }) => ({
            padding: '12px',
            borderRadius: '12px',
            backgroundColor: roles.surfaceContainerHighest,
          })}
        >
          <OrderShares order={order} />
        </Box>
      )}
    </OrderCard>
  )
})
