import type { ReactNode } from 'react'
import type { WorkspaceRoleType } from '@/domain/workspace/user_workspace'

export interface VerificationRoute {
  accountId: string
  /** The bank account to verify, with what is known of it; absent for the national ID. */
  bank?: { readonly id: string; readonly label?: string; readonly maskedIban?: string }
}

/** Builds the pages of this feature for other features. */
export abstract class WalletRouteBuilder {
  /** A coach's earnings and sales, with buttons to withdraw money. */
  abstract buildEarnings(accountId: string): ReactNode
  /** The bank accounts to which the user can withdraw earnings, and what still has to be verified for that. */
  abstract buildBankAccounts(accountId: string): ReactNode
  /** The list of transactions, as a part of another page. */
  abstract buildTransactions(transactions: { accountId: string; role: WorkspaceRoleType }): ReactNode
  /**
   * Opens the page that verifies a national ID or a bank account. Resolves when the page is closed. If it is open
   * already, goes back to it and resolves at once.
   */
  abstract openVerification(verification: VerificationRoute): Promise<unknown>
}

/** Returns the name of the page that verifies the bank account or, without an id, the national ID. */
export const verificationPage = (bankAccountId?: string | null) =>
  `verification/${bankAccountId ?? 'identity'}`
