import type { ReactNode } from 'react'
import type { TextKey } from '@/core/texts/text_table'
import type { WorkspaceRoleType } from '@/domain/workspace/user_workspace'

export type PurchaseTab = 'workouts' | 'subscriptions' | 'transactions'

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

/** The pages of this feature, for whoever opens them. */
export abstract class PaymentsRouteBuilder {
  /** What the account has bought and paid. With a coach's workspace it is about that sport. */
  abstract buildPurchases(purchases: {
    accountId: string
    categoryId: string | null
    role: WorkspaceRoleType
    tab?: PurchaseTab
  }): ReactNode
  /** The orders of workspaces, with one of them marked. */
  abstract buildWorkspaceOrders(orders: { accountId: string; requestId: string | null }): ReactNode
  /** What has become of a payment. */
  abstract buildReceipt(receipt: ReceiptRoute): ReactNode
}
