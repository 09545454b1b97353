import type { Translations, WorkspaceRoleType } from './user_workspace'

/** How long a membership is paid for. Services use the numbers. */
export const billingPeriodValues = { monthly: 1, sixMonths: 2, yearly: 3 } as const

export type WorkspaceBillingPeriod = keyof typeof billingPeriodValues

/** The sports that a user wants to join or renew, and on which terms. */
export interface WorkspaceRequestParams {
  rootCategoryId: string
  selectedCategoryIds: readonly string[]
  role: WorkspaceRoleType
  billingPeriod: WorkspaceBillingPeriod
  discountCode: string | null
  /** Identifies this choice, so that a repeated request never creates a second order. */
  idempotencyKey: string
  /** The token of the price that the user has seen; null before there is one. */
  expectedQuoteToken: string | null
  /** The price that the user has seen; null before there is one. */
  expectedAmount: number | null
}

/** Amounts are in `currency`, where "IRT" stands for toman. They are shown without any conversion. */
export interface WorkspacePricingPreview {
  quoteToken: string | null
  role: WorkspaceRoleType
  /** As the service sends it. It may be a number that `billingPeriodValues` does not have. */
  billingPeriod: number
  originalAmount: number
  finalAmount: number
  currency: string
  requiresPayment: boolean
  items: readonly WorkspacePricingItem[]
  /** The discounts and other rules that led to this price, as the service names them. */
  appliedRules: readonly string[]
}

export interface WorkspacePricingItem {
  categoryId: string
  categoryName: string
  categoryNameTranslations: Translations
  groupId: string | null
  groupName: string | null
  groupNameTranslations: Translations
  /** The end of the period for which the user has already paid; null if there is none. */
  existingPeriodEndUtc: Date | null
  finalPrice: number
}

/** Sports that are paid for together. */
export interface WorkspacePricingGroup {
  name: string
  nameTranslations: Translations
  existingPeriodEndUtc: Date | null
  finalPrice: number
  items: readonly WorkspacePricingItem[]
}

export function pricingGroups({ items }: WorkspacePricingPreview): WorkspacePricingGroup[] {
  const byKey = new Map<string, WorkspacePricingItem[]>()
  for (const item of items) {
    const key = item.groupId ?? item.categoryId
    byKey.set(key, [...(byKey.get(key) ?? []), item])
  }
  return [...byKey.values()].flatMap((together) => {
    const [first] = together
    if (!first) return []
    return {
      name: first.groupName ?? first.categoryName,
      nameTranslations: first.groupId === null ? first.categoryNameTranslations : first.groupNameTranslations,
      existingPeriodEndUtc: first.existingPeriodEndUtc,
      finalPrice: together.reduce((sum, { finalPrice }) => sum + finalPrice, 0),
      items: together,
    }
  })
}

/** The discount as a fraction of the original price; null if there is none. */
export function discountFraction({ originalAmount, finalAmount }: WorkspacePricingPreview): number | null {
  return originalAmount > 0 && finalAmount < originalAmount
    ? (originalAmount - finalAmount) / originalAmount
    : null
}

/** An order of memberships. Once it is paid, their period begins or is extended. */
export interface WorkspaceOrder {
  requestId: string
  finalAmount: number
  requiresPayment: boolean
  /** "PendingPayment", "Succeeded", "Cancelled", "Refunded", "Expired", "Failed" or one that is not known here. */
  status: string
  expiresAtUtc: Date | null
  categoryIds: readonly string[]
  categoryNames: readonly string[]
  billingPeriod: number | null
  /** The state of a pending order's payment: "AwaitingPayment", "RequiresReview", "Failed", "Cancelled" or another. */
  paymentState: string | null
  paymentReference: string | null
  canCancel: boolean
  /** The time that must be left before `expiresAtUtc` to start a new payment. If it is null, none can be started. */
  minimumPaymentStartWindowSeconds: number | null
}

export const isPending = ({ status }: WorkspaceOrder): boolean => status === 'PendingPayment'

/** Whether the order still has to be paid, and has not expired. */
export function isOpenForPayment(order: WorkspaceOrder, now: number): boolean {
  return isPending(order) && order.finalAmount > 0 && (order.expiresAtUtc?.getTime() ?? Infinity) > now
}
