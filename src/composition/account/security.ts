import { DeletedAccounts } from '@/application/account/deleted_accounts'
import { StartupTasks } from '@/composition/start/startup_tasks'
import type { Subsystem } from '@/composition/subsystem'
import { lazyViews } from '@/platform/navigation/lazy_view'
import { SecurityRouteBuilder } from '@/presentation/features/account/security/routing/security_route_builder'

const pages = lazyViews(() => import('./security_pages'))

/** Where users see to the safety of an account: its key, its backup, its passwords and devices. */
export const security: Subsystem = {
  register(services) {
    services.add(SecurityRouteBuilder, (get) =>
      pages.routes(
        get,
        'buildSettings',
        'buildBackup',
        'buildTwoFactor',
        'buildSessions',
        'buildIdentityRecovery',
      ),
    )
  },

  start(get) {
    // Not with the first screen: it needs what only comes behind that.
    get(StartupTasks).addAfterFirstFrame('DeletedAccounts', () => get(DeletedAccounts).finish())
  },
}
