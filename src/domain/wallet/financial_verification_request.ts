import type { Rial } from '@/domain/payments/rial'
import type { FinancialBankAccount } from './financial_bank_account'
import type { FinancialIdentityStatus } from './financial_identity'

export type VerificationKind = 'Identity' | 'BankAccount'

/** One paid inquiry that checks a national ID or a bank account. */
export interface FinancialVerificationRequest {
  readonly id: string
  readonly kind: string
  readonly status: string
  readonly feeRial: Rial
  /** Needed to pay the fee. Null when the fee can no longer be paid, or need not be. */
  readonly paymentIntent: string | null
  /** The result of the inquiry; null until there is one. */
  readonly resultCode: string | null
  /** The version of the national ID for which the request was made. */
  readonly identityVersion: number
  /** The version of the bank account for which the request was made. */
  readonly bankVersion: number
  readonly bankAccountId: string | null
  /** Null unless the inquiry got no answer and can be repeated for free. */
  readonly retryVersion: string | null
}

/** What is to be verified: the bank account or, if `bank` is null, the national ID. */
export interface VerificationTarget {
  readonly identity: Pick<FinancialIdentityStatus, 'version'>
  readonly bank: Pick<FinancialBankAccount, 'id' | 'version'> | null
}

export const kindOf = ({ bank }: Pick<VerificationTarget, 'bank'>): VerificationKind =>
  bank ? 'BankAccount' : 'Identity'

export const awaitsPayment = ({ status, paymentIntent }: FinancialVerificationRequest): boolean =>
  status === 'AwaitingPayment' && paymentIntent !== null

export const canRetry = ({ status, retryVersion }: FinancialVerificationRequest): boolean =>
  status === 'Paid' && retryVersion !== null

/** Whether the request is still in progress: it awaits its payment, its result or its refund. */
export const isInProgress = (request: FinancialVerificationRequest): boolean =>
  awaitsPayment(request) || ['Paid', 'Checking', 'RefundPending'].includes(request.status)

/** Whether the request is about the target as it is now. Older requests say nothing about details that have changed. */
export const isAbout = (request: FinancialVerificationRequest, target: VerificationTarget): boolean =>
  request.kind === kindOf(target) &&
  request.bankAccountId === (target.bank?.id ?? null) &&
  request.identityVersion === target.identity.version &&
  (target.bank === null || request.bankVersion === target.bank.version)
