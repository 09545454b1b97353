import type { ReactNode } from 'react'
import type { TextKey } from '@/core/texts/text_table'
import type { WorkspaceRoleType } from '@/domain/workspace/user_workspace'

/** The tabs of the page for purchases, in their order. */
export const purchaseTabs = ['workouts', 'subscriptions', 'transactions'] as const
export type PurchaseTab = (typeof purchaseTabs)[number]

export interface ReceiptRoute {
  accountId: string
  paymentId: string
  /** "Payment receipt" by default. */
  title?: TextKey
  /**
   * Whether the user comes back from the gateway's page. The gateway may not have reported the payment to the service
   * yet.
   */
  isReturn?: boolean
  /** Opens the order, where the user can continue an unfinished payment. */
  onOpenOrder?: () => void
}

export interface PurchasesRoute {
  accountId: string
  /** Limits the orders for programs to one sport; null for all sports. */
  categoryId: string | null
  role: WorkspaceRoleType
  tab?: PurchaseTab
  /** The status filter with which the tab for programs opens, as the service names it. */
  orderStatus?: string
}

export interface WorkspaceOrdersRoute {
  accountId: string
  /** The order to highlight; null for none. */
  requestId: string | null
}

/** Builds the pages of this feature for other features. */
export abstract class PaymentsRouteBuilder {
  /** The account's purchases and payments, on tabs. */
  abstract buildPurchases(purchases: PurchasesRoute): ReactNode
  abstract buildWorkspaceOrders(orders: WorkspaceOrdersRoute): ReactNode
  /** The state of one payment. */
  abstract buildReceipt(receipt: ReceiptRoute): ReactNode
}
