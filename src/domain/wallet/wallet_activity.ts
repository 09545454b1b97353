import type { Rial } from '@/domain/payments/rial'

/** Money that has come or gone. */
export interface WalletActivity {
  readonly id: string
  readonly kind: string
  readonly status: string
  /** Without a sign: `isCredit` tells which way it went. */
  readonly amountRial: Rial
  readonly isCredit: boolean
  readonly createdAtUtc: Date
  /** The number under which a payment or transfer is known elsewhere. */
  readonly reference: string | null
  /** The payment or withdrawal to which it belongs. */
  readonly relatedId: string | null
}

/** Which activities are wanted; null and empty let everything through. */
export interface WalletActivityFilter {
  readonly kind: string | null
  readonly status: string | null
  readonly search: string
  /** Local midnight of the first and last day. */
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

/** The statuses that activities of a kind can have; null for all kinds. */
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

/** The same filter for another kind; a status that this one cannot have goes. */
export function withKind(filter: WalletActivityFilter, kind: string | null): WalletActivityFilter {
  const { status } = filter
  return { ...filter, kind, status: status !== null && statusesOf(kind).includes(status) ? status : null }
}
