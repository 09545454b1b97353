import { ComingSoon, ComingSoonPage } from '@/composition/coming_soon'
import type { Subsystem } from '@/composition/subsystem'
import { WalletRouteBuilder } from '@/presentation/features/wallet/routing/wallet_route_builder'

/** What coaches earn, and how it reaches their bank. */
export const wallet: Subsystem = {
  register(services) {
    services.set(WalletRouteBuilder, {
      buildEarnings: () => <ComingSoonPage />,
      buildTransactions: () => <ComingSoon />,
      buildVerification: () => <ComingSoonPage />,
    })
  },
}
