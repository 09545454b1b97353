import AccountBalanceWalletOutlined from '@mui/icons-material/AccountBalanceWalletOutlined'
import type { Subsystem } from '@/composition/subsystem'
import { AppNavigator } from '@/platform/navigation/navigator'
import { DrawerEntries } from '@/presentation/app/navigation/drawer_entries'
import {
  verificationPage,
  WalletRouteBuilder,
} from '@/presentation/features/wallet/routing/wallet_route_builder'

/** The earnings of coaches, their withdrawal to verified bank accounts, and the list of all transactions. */
export const wallet: Subsystem = {
  register(services) {
    const pages = services.onFirstUse(
      () => import('./wallet_pages'),
      () => import('./wallet_services'),
    )
    services.add(WalletRouteBuilder, (get) => ({
      ...pages.routes(get, 'buildEarnings', 'buildBankAccounts', 'buildTransactions'),
      openVerification: async (verification) => {
        const navigator = get(AppNavigator)
        const name = verificationPage(verification.bank?.id)
        // The page may be open already, because it leads to the personal details, and these lead back to it.
        if (navigator.returnTo(name)) return
        await navigator.push(() => pages(({ buildVerification }) => buildVerification(get, verification)), {
          name,
        })
      },
    }))
  },

  start(get) {
    get(DrawerEntries).add({
      place: 'earnings',
      title: 'earnings.title',
      icon: AccountBalanceWalletOutlined,
      // Shown even after the membership has ended, because the earnings still belong to the coach.
      isShown: ({ workspace }) => workspace?.role === 'mentor',
      build: ({ accountId }) => get(WalletRouteBuilder).buildEarnings(accountId),
    })
  },
}
