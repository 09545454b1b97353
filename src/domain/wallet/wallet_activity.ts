import type { Rial } from '@/domain/payments/rial'

/** An entry in the wallet's list of transactions. */
export interface WalletActivity {
  readonly id: string
  readonly kind: string
  readonly status: string
  /** Without a sign: `isCredit` says whether the money came in or went out. */
  readonly amountRial: Rial
  readonly isCredit: boolean
  readonly createdAtUtc: Date
  /** The number by which the payment or transfer is known outside of the wallet, for example at the bank. */
  readonly reference: string | null
  /** The id of the payment, order or withdrawal that the entry is about. */
  readonly relatedId: string | null
}

/** Filters the list of transactions. Null and empty values let everything through. */
export interface WalletActivityFilter {
  readonly kind: string | null
  readonly status: string | null
  readonly search: string
  /** Local midnight at the start of the day. The last day is included. */
  readonly firstDay: Date | null
  readonly lastDay: Date | null
  readonly minimumRial: Rial | null
  readonly maximumRial: Rial | null
}

export const noFilter: WalletActivityFilter = {
  kind: null,
  status: null,
  search: '',
  firstDay: null,
  lastDay: null,
  minimumRial: null,
  maximumRial: null,
}

export const isFiltered = (filter: WalletActivityFilter): boolean =>
  Object.values(filter).some((value) => value !== null && value !== '')

const usualStatuses = ['Pending', 'Completed', 'Failed', 'Cancelled', 'RequiresReview'] as const

/** Returns the statuses that entries of a kind can have; for null, those of all kinds. */
export function statusesOf(kind: string | null): readonly string[] {
  switch (kind) {
    case null:
      return [...usualStatuses, 'Refunded']
    case 'Sale':
      return ['Completed', 'Refunded']
    case 'Refund':
      return ['Pending', 'RequiresReview', 'Refunded']
    default:
      return usualStatuses
  }
}

/** Changes the kind in a filter, and removes the status if entries of the new kind cannot have it. */
export function withKind(filter: WalletActivityFilter, kind: string | null): WalletActivityFilter {
  const { status } = filter
  return { ...filter, kind, status: status !== null && statusesOf(kind).includes(status) ? status : null }
}
