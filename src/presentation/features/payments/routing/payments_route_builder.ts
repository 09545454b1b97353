import type { ReactNode } from 'react'
import type { WorkspaceRoleType } from '@/domain/workspace/user_workspace'

export type PurchaseTab = 'workouts' | 'subscriptions' | 'transactions'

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
  abstract buildReceipt(receipt: { accountId: string; paymentId: string }): ReactNode
}
