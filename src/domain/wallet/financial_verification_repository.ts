import type { Result } from '@/core/errors/result'
import type { Page } from '@/core/json/page'
import type { FinancialBankAccount } from './financial_bank_account'
import type { FinancialIdentityHistory, FinancialIdentityStatus } from './financial_identity'
import type { FinancialVerificationRequest, VerificationTarget } from './financial_verification_request'
import type { WithdrawalAuthorization, WithdrawalOrder } from './wallet_withdrawal'

export interface BankAccountEdit {
  /** Empty for an account that keeps the one it has. */
  readonly iban: string
  readonly label: string
}

/** The account's national ID and bank accounts, and the proof that they are its user's own. */
export abstract class FinancialVerificationRepository {
  abstract getIdentity(): Promise<Result<FinancialIdentityStatus>>
  abstract getIdentityHistory(page: number): Promise<Result<Page<FinancialIdentityHistory, number>>>

  abstract getBanks(): Promise<Result<FinancialBankAccount[]>>
  abstract getArchivedBanks(page: number): Promise<Result<Page<FinancialBankAccount, number>>>
  abstract addBank(edit: BankAccountEdit): Promise<Result<void>>
  abstract changeBank(account: FinancialBankAccount, edit: BankAccountEdit): Promise<Result<void>>
  abstract archiveBank(account: FinancialBankAccount): Promise<Result<void>>

  abstract getRequests(): Promise<Result<FinancialVerificationRequest[]>>
  /** Null when the service says that there is none. */
  abstract findRequest(idempotencyKey: string): Promise<Result<FinancialVerificationRequest | null>>
  /** A repeated key answers the request that it has already made. */
  abstract createRequest(
    target: VerificationTarget,
    idempotencyKey: string,
  ): Promise<Result<FinancialVerificationRequest>>
  /** Repeats an inquiry that got no answer. */
  abstract retryRequest(request: FinancialVerificationRequest): Promise<Result<void>>

  /** The permission without which the wallet pays nothing to a bank account. */
  abstract authorizeWithdrawal(
    bank: Pick<FinancialBankAccount, 'id' | 'version'>,
    order: WithdrawalOrder,
  ): Promise<Result<WithdrawalAuthorization>>
}
