import type { Translations, WorkspaceRoleType } from './user_workspace'

/** How long a membership is paid for, with the numbers that services use. */
export const billingPeriodValues = { monthly: 1, sixMonths: 2, yearly: 3 } as const

export type WorkspaceBillingPeriod = keyof typeof billingPeriodValues

/** What somebody wants to join, and on which terms. */
export interface WorkspaceRequestParams {
  rootCategoryId: string
  selectedCategoryIds: readonly string[]
  role: WorkspaceRoleType
  billingPeriod: WorkspaceBillingPeriod
  discountCode: string | null
  /** Names this choice, so that a repeated request never makes a second order. */
  idempotencyKey: string
  /** Of the price that the user has seen. */
  expectedQuoteToken: string | null
  /** That price; null before there is one. */
  expectedAmount: number | null
}

/** Amounts are toman as the service sends them. Nothing here adds to them or converts them. */
export interface WorkspacePricingPreview {
  quoteToken: string | null
  role: WorkspaceRoleType
  /** As the service sends it: it may be no period that we know. */
  billingPeriod: number
  originalAmount: number
  finalAmount: number
  currency: string
  requiresPayment: boolean
  items: readonly WorkspacePricingItem[]
  /** Why the price is what it is. */
  appliedRules: readonly string[]
}

export interface WorkspacePricingItem {
  categoryId: string
  categoryName: string
  categoryNameTranslations: Translations
  groupId: string | null
  groupName: string | null
  groupNameTranslations: Translations
  /** Until then the user has paid for it already. */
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

/** The part of the price that is taken off; null when nothing is. */
export function discountFraction({ originalAmount, finalAmount }: WorkspacePricingPreview): number | null {
  return originalAmount > 0 && finalAmount < originalAmount
    ? (originalAmount - finalAmount) / originalAmount
    : null
}

/** An order of memberships. Paid, it becomes their period. */
export interface WorkspaceOrder {
  requestId: string
  finalAmount: number
  requiresPayment: boolean
  /** "PendingPayment", "Succeeded", "Cancelled", "Refunded", "Expired", "Failed" or one that came later. */
  status: string
  expiresAtUtc: Date | null
  categoryIds: readonly string[]
  categoryNames: readonly string[]
  billingPeriod: number | null
  /** How the payment of a pending order stands: "AwaitingPayment", "RequiresReview", "Failed", "Cancelled" or another. */
  paymentState: string | null
  paymentReference: string | null
  canCancel: boolean
  /** A payment cannot be started when less than this is left. */
  minimumPaymentStartWindowSeconds: number | null
}

export const isPending = ({ status }: WorkspaceOrder): boolean => status === 'PendingPayment'

/** Whether the order still waits for its money. */
export function isOpen(order: WorkspaceOrder, now: number): boolean {
  return isPending(order) && order.finalAmount > 0 && (order.expiresAtUtc?.getTime() ?? Infinity) > now
}
