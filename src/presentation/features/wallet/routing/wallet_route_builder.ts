import type { ReactNode } from 'react'
import type { WorkspaceRoleType } from '@/domain/workspace/user_workspace'

export interface VerificationRoute {
  accountId: string
  /** The bank account to verify, with what is known of it; absent for the national ID. */
  bank?: { readonly id: string; readonly label?: string; readonly maskedIban?: string }
}

/** The pages of this feature, for whoever opens them. */
export abstract class WalletRouteBuilder {
  /** What a coach has earned, and the ways to get it. */
  abstract buildEarnings(accountId: string): ReactNode
  /** Where earnings can go, and what is still to be verified for that. */
  abstract buildBankAccounts(accountId: string): ReactNode
  /** What came and went, as a part of another page. */
  abstract buildTransactions(transactions: { accountId: string; role: WorkspaceRoleType }): ReactNode
  /**
   * Proves that a national ID or a bank account is the user's own. Ends when the page is closed; at once when it was open
   * already, and is gone back to.
   */
  abstract openVerification(verification: VerificationRoute): Promise<unknown>
}

/** Names the page on which a bank account is verified or, without one, the national ID. */
export const verificationPage = (bankAccountId?: string | null) =>
  `verification/${bankAccountId ?? 'identity'}`
