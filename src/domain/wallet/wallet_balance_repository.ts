import type { Observable } from 'rxjs'
import type { Result } from '@/core/errors/result'
import type { WalletBalance } from './wallet_balance'

/** The balance of the account in `AccountContext`. It is stored, so that it can be shown before the service answers. */
export abstract class WalletBalanceRepository {
  /** Emits the stored balance, now and after each change; null until it was fetched for the first time. */
  abstract watch(): Observable<WalletBalance | null>
  /** Returns the stored balance if it is less than a minute old. Otherwise, or if `isForced`, asks the service. */
  abstract read(options?: { isForced?: boolean }): Promise<Result<WalletBalance>>
  /** To be called when something has changed the balance: the stored one and requests in progress become outdated. */
  abstract invalidate(): Promise<void>
}
