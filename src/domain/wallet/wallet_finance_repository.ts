import type { Result } from '@/core/errors/result'
import type { Page } from '@/core/json/page'
import type { EarningSale } from './earning_sale'
import type { WalletActivity, WalletActivityFilter } from './wallet_activity'
import type {
  WalletWithdrawal,
  WithdrawalAuthorization,
  WithdrawalOrder,
  WithdrawalPolicy,
} from './wallet_withdrawal'

/** The account's sales, transactions and withdrawals. */
export abstract class WalletFinanceRepository {
  abstract getSales(categoryId: string | null, page: number): Promise<Result<Page<EarningSale, number>>>
  abstract getActivities(
    filter: WalletActivityFilter,
    page: number,
  ): Promise<Result<Page<WalletActivity, number>>>
  /** Whether the fee of a verification request has been paid, even if it was refunded since. */
  abstract isFeePaid(requestId: string): Promise<Result<boolean>>

  abstract getPolicy(): Promise<Result<WithdrawalPolicy>>
  abstract getWithdrawal(id: string): Promise<Result<WalletWithdrawal>>
  /** Returns the withdrawal that was created with the key; null if the service says that there is none. */
  abstract findWithdrawal(idempotencyKey: string): Promise<Result<WalletWithdrawal | null>>
  /** Creates a withdrawal. If the key was used before, returns the withdrawal that exists for it. */
  abstract createWithdrawal(
    authorization: WithdrawalAuthorization,
    order: WithdrawalOrder,
  ): Promise<Result<WalletWithdrawal>>
  abstract cancelWithdrawal(withdrawal: WalletWithdrawal): Promise<Result<void>>
}
