import type { Rial } from '@/domain/payments/rial'

export interface WithdrawalPolicy {
  readonly isEnabled: boolean
  readonly minimumRial: Rial
  readonly maximumRial: Rial
  readonly activeWithdrawalId: string | null
}

/** Earnings on their way to a bank account. */
export interface WalletWithdrawal {
  readonly id: string
  readonly status: string
  /** Goes back with a cancellation. */
  readonly version: string
  readonly maskedIban: string
  readonly bankAccountId: string
  readonly amountRial: Rial
  readonly createdAtUtc: Date
  /** The bank's own number of the transfer. */
  readonly bankReference: string | null
  /** What has happened to it, in order. */
  readonly audit: readonly { readonly action: string; readonly occurredAtUtc: Date }[]
}

/** What a withdrawal that is to be made is known by. */
export interface WithdrawalOrder {
  readonly amountRial: Rial
  readonly idempotencyKey: string
}

/** An opaque permission for one withdrawal. It is sent on and never kept. */
export interface WithdrawalAuthorization {
  readonly authorization: string
  readonly bankAccountId: string
  readonly bankVersion: number
}

/** It may still be paid; there is one at most. */
export const isActiveWithdrawal = ({ status }: WalletWithdrawal): boolean =>
  ['Requested', 'Approved', 'Processing', 'RequiresReview'].includes(status)

/** Nobody has looked at it yet. */
export const canCancelWithdrawal = ({ status }: WalletWithdrawal): boolean => status === 'Requested'
