import type { Observable } from 'rxjs'
import type { Result } from '@/core/errors/result'
import type { WalletBalance } from './wallet_balance'

/** The balance of the account on whose behalf the work runs. It is stored, to be shown before the service answers. */
export abstract class WalletBalanceRepository {
  /** The stored balance, now and after each change; null until it was read once. */
  abstract watch(): Observable<WalletBalance | null>
  /** The stored balance for a minute, then the service's. `isForced`: always the service's. */
  abstract read(options?: { isForced?: boolean }): Promise<Result<WalletBalance>>
  /** Something has changed it: what is stored is old now, and so is every answer that is still on its way. */
  abstract invalidate(): Promise<void>
}
