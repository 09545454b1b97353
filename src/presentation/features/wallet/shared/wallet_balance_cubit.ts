import type { WalletBalance } from '@/domain/wallet/wallet_balance'
import type { WalletBalanceRepository } from '@/domain/wallet/wallet_balance_repository'
import { Cubit } from '@/platform/state_holders/cubit'

/** The balance as it is stored, which is there at once, and each newer one. */
export class WalletBalanceCubit extends Cubit<{ readonly balance: WalletBalance | null }> {
  constructor(private readonly balances: Pick<WalletBalanceRepository, 'watch' | 'read'>) {
    super({ balance: null })
    this.own(balances.watch().subscribe((balance) => this.patch({ balance })))
  }

  /** What comes of it is seen in the state; without an answer the old balance stays. */
  readonly refresh = (): Promise<unknown> => this.balances.read({ isForced: true })
}
