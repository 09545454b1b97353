import { randomUUID } from 'node:crypto'
import { Refusal } from '../../frame/refusal.ts'
import { createPaymentIntent, isBeingPaid, paymentOf } from '../wallet/payment.ts'
import { type BankAccount, banksOf } from './bank_account.ts'
import { type Identity, identityOf, type Place } from './identity.ts'

/** A question to a register: does a national ID belong to a phone number, or a bank account to a national ID? */
export interface Inquiry {
  id: string
  userId: string
  /** The idempotency key of the client's request. */
  key: string
  kind: 'Identity' | 'BankAccount'
  bankAccountId: string | null
  identityVersion: number
  bankVersion: number
  paymentIntent: string
  createdAt: number
  /** When the inquiry was repeated because the register had not answered. */
  retriedAt: number | null
  /** When the inquiry was closed because the national ID or the bank account had changed. */
  closedAt: number | null
  outcome: 'Verified' | 'NotMatched' | null
}

export const fees = { Identity: 250_000, BankAccount: 150_000 }

/** For tests: the register says that this national ID belongs to another phone number. */
export const foreignNationalId = '0099999994'
/** For tests: the register answers inquiries about this national ID only when they are repeated. */
export const slowNationalId = '0088888886'

/**
 * In milliseconds: how long it takes until a payment is known, the register answers, a fee is refunded, and an unpaid
 * inquiry expires.
 */
const hearing = 2_000
const asking = 10_000
const refunding = 10_000
const payable = 24 * 3_600_000

const inquiriesIn = ({ state }: Place) => state.table<Inquiry>('verification_requests')

type Status =
  | 'AwaitingPayment'
  | 'Paid'
  | 'Checking'
  | 'Verified'
  | 'NotMatched'
  | 'Cancelled'
  | 'Expired'
  | 'RefundPending'
  | 'Refunded'

/** Returns when the paid fee becomes known here; null if it has not been paid. */
const paidAt = (place: Place, { id }: Inquiry): number | null => {
  const payment = paymentOf(place, id)
  return payment?.status === 'Paid' ? (payment.result?.toldAt ?? 0) + hearing : null
}

export function statusOf(place: Place, inquiry: Inquiry): Status {
  const now = place.now()
  const paid = paidAt(place, inquiry)
  if (inquiry.outcome) return inquiry.outcome
  if (inquiry.closedAt !== null) {
    if (paid === null) return 'Cancelled'
    return now < Math.max(paid, inquiry.closedAt) + refunding ? 'RefundPending' : 'Refunded'
  }
  if (paid === null) {
    const isOver = now >= inquiry.createdAt + payable && !isBeingPaid(paymentOf(place, inquiry.id))
    return isOver ? 'Expired' : 'AwaitingPayment'
  }
  if (now < paid) return 'AwaitingPayment'
  if (now < (inquiry.retriedAt ?? paid) + asking) return 'Checking'
  return 'Paid'
}

export const mayRetry = (place: Place, inquiry: Inquiry): boolean =>
  statusOf(place, inquiry) === 'Paid' && inquiry.retriedAt === null

/** Returns the user's inquiries, newest first. Updates those that the register has answered by now. */
export function inquiriesOf(place: Place, userId: string): Inquiry[] {
  const own = [...inquiriesIn(place).values()].filter((inquiry) => inquiry.userId === userId)
  const identity = identityOf(place, userId)
  const banks = banksOf(place, userId)
  for (const inquiry of own) settle(place, inquiry, identity, banks)
  return own.toReversed()
}

function settle(place: Place, inquiry: Inquiry, identity: Identity, banks: BankAccount[]): void {
  if (inquiry.outcome || inquiry.closedAt !== null) return
  const bank = banks.find(({ id }) => id === inquiry.bankAccountId)
  const isSame =
    inquiry.identityVersion === identity.version &&
    (inquiry.kind === 'Identity' || (bank?.version === inquiry.bankVersion && bank.archivedAt === null))
  if (!isSame) {
    inquiry.closedAt = place.now()
    return
  }
  if (statusOf(place, inquiry) !== 'Paid') return
  if (identity.nationalId === slowNationalId && inquiry.kind === 'Identity' && inquiry.retriedAt === null)
    return
  if (identity.nationalId === foreignNationalId) {
    inquiry.outcome = 'NotMatched'
    return
  }
  inquiry.outcome = 'Verified'
  if (bank) bank.verifiedFor = identity.version
  else identity.verifiedAt = place.now()
}

/** Returns the user's national ID, after taking in the register's answers. */
export function settledIdentityOf(place: Place, userId: string): Identity {
  inquiriesOf(place, userId)
  return identityOf(place, userId)
}

export type WantedInquiry = Pick<
  Inquiry,
  'key' | 'kind' | 'bankAccountId' | 'identityVersion' | 'bankVersion'
>

/** Creates an inquiry. A repeated key returns the one that was created with it. */
export function createInquiry(place: Place, userId: string, wanted: WantedInquiry): Inquiry {
  const own = inquiriesOf(place, userId)
  const isAbout = (inquiry: Inquiry) =>
    inquiry.kind === wanted.kind && inquiry.bankAccountId === wanted.bankAccountId
  const known = own.find(({ key }) => key === wanted.key)
  if (known) {
    if (
      isAbout(known) &&
      known.identityVersion === wanted.identityVersion &&
      known.bankVersion === wanted.bankVersion
    )
      return known
    throw new Refusal('financial_idempotency_conflict', 409)
  }
  const isOpen = (inquiry: Inquiry) =>
    ['AwaitingPayment', 'Paid', 'Checking'].includes(statusOf(place, inquiry))
  if (own.some((inquiry) => isAbout(inquiry) && isOpen(inquiry)))
    throw new Refusal('financial_verification_in_progress', 409)
  const id = randomUUID()
  const paymentIntent = createPaymentIntent(place, {
    userId,
    orderId: id,
    source: 'FinancialVerification',
    amountRial: fees[wanted.kind],
    expiresAt: place.now() + payable,
  })
  const inquiry: Inquiry = {
    ...wanted,
    id,
    userId,
    paymentIntent,
    createdAt: place.now(),
    retriedAt: null,
    closedAt: null,
    outcome: null,
  }
  inquiriesIn(place).set(id, inquiry)
  return inquiry
}
