import { type FinancialBankAccount, isVerifiedBank } from '@/domain/wallet/financial_bank_account'
import type { FinancialIdentityStatus } from '@/domain/wallet/financial_identity'
import {
  awaitsPayment,
  canRetry,
  type FinancialVerificationRequest,
  isAbout,
  isInProgress,
} from '@/domain/wallet/financial_verification_request'

export interface VerificationRequests {
  /** The newest request comes first. */
  readonly all: readonly FinancialVerificationRequest[]
  /** The ids of the requests whose fee is paid, even if the verification service does not know that yet. */
  readonly paid: ReadonlySet<string>
}

/** The parts of the page's data. Each is missing until it has been loaded. */
export interface VerificationKnown {
  readonly identity: FinancialIdentityStatus
  readonly banks: readonly FinancialBankAccount[]
  readonly requests: VerificationRequests
}

/** The next step in the verification of a national ID or a bank account. */
export type VerificationStep =
  | { readonly name: 'unknown' | 'bank_gone' | 'verified' | 'unavailable' | 'birth_date' | 'start' }
  /** The national ID has to be entered (`isMissing`) or verified first. */
  | { readonly name: 'identity'; readonly isMissing: boolean }
  | { readonly name: 'pay' | 'retry' | 'wait'; readonly request: FinancialVerificationRequest }

/** Returns the bank account in its current state; null unless it is in the loaded list. */
export const bankOf = (
  { banks }: Partial<VerificationKnown>,
  bankAccountId: string | null,
): FinancialBankAccount | null =>
  banks?.find(({ id, isArchived }) => id === bankAccountId && !isArchived) ?? null

/** Returns the newest request for the present version of the bank account or national ID; null if none is known. */
export function requestOf(
  known: Partial<VerificationKnown>,
  bankAccountId: string | null,
): FinancialVerificationRequest | null {
  const { identity, requests } = known
  const bank = bankOf(known, bankAccountId)
  if (!identity || (bankAccountId !== null && !bank)) return null
  return requests?.all.find((request) => isAbout(request, { identity, bank })) ?? null
}

export function stepOf(known: Partial<VerificationKnown>, bankAccountId: string | null): VerificationStep {
  const { identity, banks, requests } = known
  const bank = bankOf(known, bankAccountId)
  if (bankAccountId !== null && !bank) return { name: banks ? 'bank_gone' : 'unknown' }
  if (bank ? isVerifiedBank(bank) : identity?.isVerified) return { name: 'verified' }
  if (!identity) return { name: 'unknown' }
  if (!identity.isEnabled) return { name: 'unavailable' }
  const isMissing = !identity.maskedNationalId
  if (isMissing || (bank && !identity.isVerified)) return { name: 'identity', isMissing }
  if (bank && !identity.hasBirthDate) return { name: 'birth_date' }
  const request = requestOf(known, bankAccountId)
  if (!request) return { name: 'start' }
  if (awaitsPayment(request)) return { name: requests?.paid.has(request.id) ? 'wait' : 'pay', request }
  if (canRetry(request)) return { name: 'retry', request }
  return isInProgress(request) ? { name: 'wait', request } : { name: 'start' }
}

/**
 * Whether any paid request still awaits its result or its refund. The page has to check for that, because nothing
 * reports it.
 */
export const awaitsInquiry = ({ requests }: Partial<VerificationKnown>): boolean =>
  requests?.all.some((request) =>
    awaitsPayment(request) ? requests.paid.has(request.id) : isInProgress(request) && !canRetry(request),
  ) ?? false
