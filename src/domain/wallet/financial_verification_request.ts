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
  /** What pays its fee. */
  readonly paymentIntent: string | null
  /** Present once the inquiry has ended. */
  readonly resultCode: string | null
  /** Of the national ID that it is about. */
  readonly identityVersion: number
  /** Of the bank account that it is about. */
  readonly bankVersion: number
  readonly bankAccountId: string | null
  /** Present when the inquiry got no answer and can be repeated for free. */
  readonly retryVersion: string | null
}

/** What is to be verified: the bank account, or without one the national ID. */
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

/** Something is still to come of it: no other request may take its place. */
export const isPending = (request: FinancialVerificationRequest): boolean =>
  awaitsPayment(request) || ['Paid', 'Checking', 'RefundPending'].includes(request.status)

/** An older request says nothing about a national ID or bank account that has changed since. */
export const isAbout = (request: FinancialVerificationRequest, target: VerificationTarget): boolean =>
  request.kind === kindOf(target) &&
  request.bankAccountId === (target.bank?.id ?? null) &&
  request.identityVersion === target.identity.version &&
  (target.bank === null || request.bankVersion === target.bank.version)
