import type { Rial } from '@/domain/payments/rial'

export interface WithdrawalPolicy {
  readonly isEnabled: boolean
  readonly minimumRial: Rial
  readonly maximumRial: Rial
  readonly activeWithdrawalId: string | null
}

/** A transfer of earnings to a bank account. */
export interface WalletWithdrawal {
  readonly id: string
  readonly status: string
  /** Sent with a cancellation, which the service refuses if the withdrawal has changed since. */
  readonly version: string
  readonly maskedIban: string
  readonly bankAccountId: string
  readonly amountRial: Rial
  readonly createdAtUtc: Date
  /** The bank's reference number of the transfer. */
  readonly bankReference: string | null
  /** The steps of the withdrawal so far, the oldest first. */
  readonly audit: readonly { readonly action: string; readonly occurredAtUtc: Date }[]
}

/** The amount and the idempotency key of a withdrawal that is to be created. */
export interface WithdrawalOrder {
  readonly amountRial: Rial
  readonly idempotencyKey: string
}

/** A permission for one withdrawal. `authorization` is passed on to the wallet service and never stored. */
export interface WithdrawalAuthorization {
  readonly authorization: string
  readonly bankAccountId: string
  readonly bankVersion: number
}

/** Whether the withdrawal may still be paid out. An account has one such withdrawal at most. */
export const isActiveWithdrawal = ({ status }: WalletWithdrawal): boolean =>
  ['Requested', 'Approved', 'Processing', 'RequiresReview'].includes(status)

/** Users can cancel a withdrawal until somebody has reviewed it. */
export const canCancelWithdrawal = ({ status }: WalletWithdrawal): boolean => status === 'Requested'
