import type { WalletBalance } from '@/domain/wallet/wallet_balance'
import type { WalletBalanceRepository } from '@/domain/wallet/wallet_balance_repository'
import { Cubit } from '@/platform/state_holders/cubit'

/** Shows the stored balance at once, and then each newer one. */
export class WalletBalanceCubit extends Cubit<{ readonly balance: WalletBalance | null }> {
  constructor(private readonly balances: Pick<WalletBalanceRepository, 'watch' | 'read'>) {
    super({ balance: null })
    this.own(balances.watch().subscribe((balance) => this.patch({ balance })))
  }

  /** Asks the service. The new balance appears in the state; if the request fails, the old one stays. */
  readonly refresh = (): Promise<unknown> => this.balances.read({ isForced: true })
}
