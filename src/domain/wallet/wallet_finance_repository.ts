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

/** What the account has sold, what came and went, and its withdrawals. */
export abstract class WalletFinanceRepository {
  abstract getSales(categoryId: string | null, page: number): Promise<Result<Page<EarningSale, number>>>
  abstract getActivities(
    filter: WalletActivityFilter,
    page: number,
  ): Promise<Result<Page<WalletActivity, number>>>
  /** Whether the fee of a verification request is paid. */
  abstract isFeePaid(requestId: string): Promise<Result<boolean>>

  abstract getPolicy(): Promise<Result<WithdrawalPolicy>>
  abstract getWithdrawal(id: string): Promise<Result<WalletWithdrawal>>
  /** The withdrawal made for the key; null when the service says that there is none. */
  abstract findWithdrawal(idempotencyKey: string): Promise<Result<WalletWithdrawal | null>>
  /** A repeated key answers the withdrawal that it has already made. */
  abstract createWithdrawal(
    authorization: WithdrawalAuthorization,
    order: WithdrawalOrder,
  ): Promise<Result<WalletWithdrawal>>
  abstract cancelWithdrawal(withdrawal: WalletWithdrawal): Promise<Result<void>>
}
