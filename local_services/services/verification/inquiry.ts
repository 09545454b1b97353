import { randomUUID } from 'node:crypto'
import { Refusal } from '../../frame/refusal.ts'
import { createPaymentIntent, isBeingPaid, paymentOf } from '../wallet/payment.ts'
import { type BankAccount, banksOf } from './bank_account.ts'
import { type Identity, identityOf, type Place } from './identity.ts'

/** Asks a register whether a national ID belongs to a phone number, or a bank account to a national ID. */
export interface Inquiry {
  id: string
  userId: string
  /** Under which the client has asked for it. */
  key: string
  kind: 'Identity' | 'BankAccount'
  bankAccountId: string | null
  identityVersion: number
  bankVersion: number
  paymentIntent: string
  createdAt: number
  /** When an inquiry without an answer was repeated. */
  retriedAt: number | null
  /** What it was about has changed. */
  closedAt: number | null
  outcome: 'Verified' | 'NotMatched' | null
}

export const fees = { Identity: 250_000, BankAccount: 150_000 }

/** It belongs to somebody else's phone number. */
export const foreignNationalId = '0099999994'
/** The register answers only the second time. */
export const slowNationalId = '0088888886'

/** In milliseconds: until the fee is known here, until the register answers, and until a fee is back. */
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

/** From when on the fee is known here; null until it is paid. */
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

/** The user's inquiries, newest first, with those settled that the register has answered. */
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

/** The national ID as it stands after everything that the register has answered. */
export function settledIdentityOf(place: Place, userId: string): Identity {
  inquiriesOf(place, userId)
  return identityOf(place, userId)
}

export type WantedInquiry = Pick<
  Inquiry,
  'key' | 'kind' | 'bankAccountId' | 'identityVersion' | 'bankVersion'
>

/** A repeated key answers the inquiry that it has made. */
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
