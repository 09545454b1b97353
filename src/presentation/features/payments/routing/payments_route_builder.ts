import type { ReactNode } from 'react'
import type { TextKey } from '@/core/texts/text_table'
import type { WorkspaceRoleType } from '@/domain/workspace/user_workspace'

/** Side by side, in this order. */
export const purchaseTabs = ['workouts', 'subscriptions', 'transactions'] as const
export type PurchaseTab = (typeof purchaseTabs)[number]

export interface ReceiptRoute {
  accountId: string
  paymentId: string
  /** "Payment receipt" by itself. */
  title?: TextKey
  /** The user comes from the gateway, which may not have told the service yet. */
  isReturn?: boolean
  /** Leads to the order, where an unfinished payment can be continued. */
  onOpenOrder?: () => void
}

export interface PurchasesRoute {
  accountId: string
  /** With a coach's workspace it is about that sport. */
  categoryId: string | null
  role: WorkspaceRoleType
  tab?: PurchaseTab
  /** Of programs: those with this status alone, in the service's words. */
  orderStatus?: string
}

export interface WorkspaceOrdersRoute {
  accountId: string
  /** The order that the user comes for. */
  requestId: string | null
}

/** The pages of this feature, for whoever opens them. */
export abstract class PaymentsRouteBuilder {
  /** What the account has bought and paid. */
  abstract buildPurchases(purchases: PurchasesRoute): ReactNode
  abstract buildWorkspaceOrders(orders: WorkspaceOrdersRoute): ReactNode
  /** What has become of a payment. */
  abstract buildReceipt(receipt: ReceiptRoute): ReactNode
}
