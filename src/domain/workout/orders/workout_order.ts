import type { Result } from '@/core/errors/result'
import type { Page } from '@/core/json/page'
import type { WorkspaceRoleType } from '@/domain/workspace/user_workspace'
import type { WorkoutAssignmentStatus } from '../assignments/workout_assignment'

/** An athlete's order for a program. Amounts are in toman. */
export interface WorkoutOrder {
  readonly id: string
  /** The name of the program. */
  readonly name: string
  /** "PendingPayment", "Succeeded" … as the service names them. The text keys of the filter end with the same names. */
  readonly status: string
  readonly assignmentStatus: WorkoutAssignmentStatus | null
  /** How the last attempt to pay ended. */
  readonly lastPaymentOutcome: string | null
  /** 0 if the program is free; null if the service sends no readable amount. */
  readonly amount: number | null
  readonly commissionAmount: number | null
  readonly coachNetAmount: number | null
  readonly canPay: boolean
  readonly canCancel: boolean
  readonly paymentReference: string | null
  readonly athleteId: string | null
}

/** Whether the order awaits its payment, or the confirmation that it was paid. */
export const isOpen = ({ status }: WorkoutOrder): boolean =>
  status === 'PendingPayment' || status === 'Verifying'

export interface OrderFilter {
  /** `member` lists the user's own orders, `mentor` those of the user's athletes. */
  readonly role: WorkspaceRoleType
  readonly categoryId?: string | null
  readonly assignmentId?: string | null
  readonly athleteId?: string | null
  readonly status?: string | null
}

export abstract class WorkoutOrderRepository {
  abstract list(filter: OrderFilter, cursor: string | null): Promise<Result<Page<WorkoutOrder>>>
  /** Returns the payment intent, which the wallet service needs to create the payment. */
  abstract createPaymentIntent(orderId: string): Promise<Result<string>>
  abstract cancel(orderId: string): Promise<Result<void>>
}
