import type { ReactNode } from 'react'
import type { WorkspaceRoleType } from '@/domain/workspace/user_workspace'

/** The pages of this feature, for whoever opens them. */
export abstract class WalletRouteBuilder {
  /** What a coach has earned, and the ways to get it. */
  abstract buildEarnings(accountId: string): ReactNode
  /** What came and went, as a part of another page. */
  abstract buildTransactions(transactions: { accountId: string; role: WorkspaceRoleType }): ReactNode
  /** Proves that a national ID belongs to the account's user. Answers true when it was proven. */
  abstract buildVerification(accountId: string): ReactNode
}
