import type { TextKey } from '@/core/texts/text_table'
import type { WorkoutAssignmentStatus } from '@/domain/workout/assignments/workout_assignment'

/** The names of an assignment's states. */
export const assignmentStatusLabels: Readonly<Record<WorkoutAssignmentStatus, TextKey>> = {
  pendingPayment: 'workout.program.status_pending_payment',
  active: 'workout.program.status_active',
  scheduled: 'workout.program.status_scheduled',
  paused: 'workout.program.status_paused',
  completed: 'workout.program.status_completed',
  cancelled: 'workout.program.status_cancelled',
  expired: 'workout.program.status_expired',
  refunded: 'workout.program.status_refunded',
  unknown: 'label.status_unknown',
}
