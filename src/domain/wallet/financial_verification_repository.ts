import type { Result } from '@/core/errors/result'
import type { Page } from '@/core/json/page'
import type { FinancialBankAccount } from './financial_bank_account'
import type { FinancialIdentityHistory, FinancialIdentityStatus } from './financial_identity'
import type { FinancialVerificationRequest, VerificationTarget } from './financial_verification_request'
import type { WithdrawalAuthorization, WithdrawalOrder } from './wallet_withdrawal'

export interface BankAccountEdit {
  /** Empty if an existing account is to keep its IBAN. */
  readonly iban: string
  readonly label: string
}

/** The account's national ID and bank accounts, and their verification as the user's own. */
export abstract class FinancialVerificationRepository {
  abstract getIdentity(): Promise<Result<FinancialIdentityStatus>>
  abstract getIdentityHistory(page: number): Promise<Result<Page<FinancialIdentityHistory, number>>>

  abstract getBanks(): Promise<Result<FinancialBankAccount[]>>
  abstract getArchivedBanks(page: number): Promise<Result<Page<FinancialBankAccount, number>>>
  abstract addBank(edit: BankAccountEdit): Promise<Result<void>>
  abstract changeBank(account: FinancialBankAccount, edit: BankAccountEdit): Promise<Result<void>>
  abstract archiveBank(account: FinancialBankAccount): Promise<Result<void>>

  abstract getRequests(): Promise<Result<FinancialVerificationRequest[]>>
  /** Returns the request that was created with the key; null if the service says that there is none. */
  abstract findRequest(idempotencyKey: string): Promise<Result<FinancialVerificationRequest | null>>
  /** Creates a request. If the key was used before for the same target, returns the request that exists for it. */
  abstract createRequest(
    target: VerificationTarget,
    idempotencyKey: string,
  ): Promise<Result<FinancialVerificationRequest>>
  /** Repeats the inquiry of a paid request, if the inquiry got no answer. */
  abstract retryRequest(request: FinancialVerificationRequest): Promise<Result<void>>

  /** Returns the permission that the wallet service requires for a withdrawal to the bank account. */
  abstract authorizeWithdrawal(
    bank: Pick<FinancialBankAccount, 'id' | 'version'>,
    order: WithdrawalOrder,
  ): Promise<Result<WithdrawalAuthorization>>
}
