import { type FinancialBankAccount, isVerifiedBank } from '@/domain/wallet/financial_bank_account'
import type { FinancialIdentityStatus } from '@/domain/wallet/financial_identity'
import {
  awaitsPayment,
  canRetry,
  type FinancialVerificationRequest,
  isAbout,
  isPending,
} from '@/domain/wallet/financial_verification_request'

export interface VerificationRequests {
  /** Newest first. */
  readonly all: readonly FinancialVerificationRequest[]
  /** Those whose fee is paid, also when the verifying service has not heard of it yet. */
  readonly paid: ReadonlySet<string>
}

/** What the page shows is made of; a part is missing until it was read. */
export interface VerificationKnown {
  readonly identity: FinancialIdentityStatus
  readonly banks: readonly FinancialBankAccount[]
  readonly requests: VerificationRequests
}

/** What can be done next about a national ID or a bank account. */
export type VerificationStep =
  | { readonly name: 'unknown' | 'bank_gone' | 'verified' | 'unavailable' | 'birth_date' | 'start' }
  /** Leads to the national ID: to write it down (`isMissing`), or to prove it first. */
  | { readonly name: 'identity'; readonly isMissing: boolean }
  | { readonly name: 'pay' | 'retry' | 'wait'; readonly request: FinancialVerificationRequest }

/** The bank account as it is now; null when it is gone. */
export const bankOf = (
  { banks }: Partial<VerificationKnown>,
  bankAccountId: string | null,
): FinancialBankAccount | null =>
  banks?.find(({ id, isArchived }) => id === bankAccountId && !isArchived) ?? null

/** The newest request about what is to be verified, in its present state. */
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
  return isPending(request) ? { name: 'wait', request } : { name: 'start' }
}

/** An inquiry is under way whose end nobody tells: it has to be looked for. */
export const awaitsInquiry = ({ requests }: Partial<VerificationKnown>): boolean =>
  requests?.all.some((request) =>
    awaitsPayment(request) ? requests.paid.has(request.id) : isPending(request) && !canRetry(request),
  ) ?? false
