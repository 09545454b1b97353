import type { Result } from '@/core/errors/result'
import type { Page } from '@/core/json/page'
import type { WorkspaceRoleType } from '@/domain/workspace/user_workspace'
import type { WorkoutAssignmentStatus } from '../assignments/workout_assignment'

/** What an athlete pays for a program. Amounts are in toman. */
export interface WorkoutOrder {
  readonly id: string
  /** The program's. */
  readonly name: string
  /** In the service's words, which are also the ends of text keys: "PendingPayment", "Succeeded" … */
  readonly status: string
  readonly assignmentStatus: WorkoutAssignmentStatus | null
  /** How the last attempt to pay ended. */
  readonly lastPaymentOutcome: string | null
  /** Zero for a present; null when the service tells nothing that can be read. */
  readonly amount: number | null
  readonly commissionAmount: number | null
  readonly coachNetAmount: number | null
  readonly canPay: boolean
  readonly canCancel: boolean
  readonly paymentReference: string | null
  readonly athleteId: string | null
}

/** It waits for money, or for word of it. */
export const isOpen = ({ status }: WorkoutOrder): boolean =>
  status === 'PendingPayment' || status === 'Verifying'

export interface OrderFilter {
  /** Whose orders: what the user has bought, or what their athletes have. */
  readonly role: WorkspaceRoleType
  readonly categoryId?: string | null
  readonly assignmentId?: string | null
  readonly athleteId?: string | null
  readonly status?: string | null
}

export abstract class WorkoutOrderRepository {
  abstract list(filter: OrderFilter, cursor: string | null): Promise<Result<Page<WorkoutOrder>>>
  /** What the payment service takes to begin a payment. */
  abstract createPaymentIntent(orderId: string): Promise<Result<string>>
  abstract cancel(orderId: string): Promise<Result<void>>
}
