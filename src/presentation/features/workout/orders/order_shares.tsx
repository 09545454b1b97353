import { Typography } from '@mui/material'
import { useTranslate } from '@/core/texts/translate'
import type { WorkoutOrder } from '@/domain/workout/orders/workout_order'

/** What the platform and the coach get of the price, as far as the user may know it. */
export function OrderShares({ order: { commissionAmount, coachNetAmount } }: { order: WorkoutOrder }) {
  const translate = useTranslate()
  return (
    <>
      {commissionAmount !== null && (
        <Typography variant="bodyMedium">
          {translate.get('workout.order.commission', { amount: commissionAmount })}
        </Typography>
      )}
      {coachNetAmount !== null && (
        <Typography variant="bodyMedium">
          {translate.get('workout.order.coach_net', { amount: coachNetAmount })}
        </Typography>
      )}
    </>
  )
}
