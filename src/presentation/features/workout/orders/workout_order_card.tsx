import AssignmentOutlined from '@mui/icons-material/AssignmentOutlined'
import InfoOutlined from '@mui/icons-material/InfoOutlined'
import PaymentRounded from '@mui/icons-material/PaymentRounded'
import { Box, Button, Typography } from '@mui/material'
import { memo } from 'react'
import { useTranslate } from '@/core/texts/translate'
import { atMostLines } from '@/core/theme/at_most_lines'
import type { WorkoutOrder } from '@/domain/workout/orders/workout_order'
import { BusyIcon } from '@/presentation/shared/feedback/busy_icon'
import { assignmentStatusLabels } from '../shared/assignment_status_label'
import { AthleteOfCard } from '../shared/athlete_of_card'
import { WorkoutTag } from '../shared/workout_tag'
import { OrderShares } from './order_shares'
import { describePrice, failedAttemptText, statusText } from './order_texts'

interface WorkoutOrderCardProps {
  order: WorkoutOrder
  isBusy: boolean
  showAthlete: boolean
  onOpen: (order: WorkoutOrder) => void
  onPay: (orderId: string) => void
  onCancel: (orderId: string) => void
}

/** An order of a program, with what can be done about it. */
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
    <Box
      component="article"
      sx={({ roles }) => ({
        display: 'grid',
        gridTemplateColumns: 'minmax(0, 1fr)',
        gap: '12px',
        padding: '16px',
        borderRadius: '20px',
        backgroundColor: roles.surfaceContainerLow,
      })}
    >
      <Box sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'start', gap: '8px' }}>
        <Typography variant="titleSmall" component="h3" dir="auto" sx={nameStyle}>
          {name}
        </Typography>
        <WorkoutTag
          text={translate.get(statusText(order))}
          maxWidth={132}
          sx={({ roles }) =>
            status === 'Succeeded'
              ? { backgroundColor: roles.primaryContainer, color: roles.onPrimaryContainer }
              : { backgroundColor: roles.secondaryContainer, color: roles.onSecondaryContainer }
          }
        />
      </Box>
      {showAthlete && athleteId && <AthleteOfCard userId={athleteId} />}
      <Box sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: '8px' }}>
        <Typography variant="titleMedium" component="p" sx={{ fontWeight: 700 }}>
          {describePrice(translate, order)}
        </Typography>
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
      <Box
        sx={{ display: 'flex', flexWrap: 'wrap', justifyContent: 'end', gap: '4px 8px', marginTop: '-4px' }}
      >
        <Button onClick={() => onOpen(order)}>{translate.get('workout.order.details')}</Button>
        {isUnpaid && order.canCancel && (
          <Button disabled={isBusy} onClick={() => onCancel(id)}>
            {translate.get('workout.order.cancel')}
          </Button>
        )}
        {isUnpaid && order.canPay && (
          <Button
            variant="filled"
            startIcon={<BusyIcon icon={PaymentRounded} isBusy={isBusy} />}
            disabled={isBusy}
            onClick={() => onPay(id)}
            sx={{ flexGrow: 1 }}
          >
            {translate.get('workout.order.payment_continue')}
          </Button>
        )}
      </Box>
    </Box>
  )
})

const nameStyle = {
  ...atMostLines(2),
  flex: '1 1 8rem',
  minWidth: 0,
  textAlign: 'left',
  fontWeight: 700,
} as const
