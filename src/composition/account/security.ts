import { AccountHooks } from '@/application/account/account_hooks'
import { StartupTasks } from '@/composition/start/startup_tasks'
import type { Subsystem } from '@/composition/subsystem'
import { Guard } from '@/core/errors/guard'
import { OpenChanges } from '@/infrastructure/http/open_changes'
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
    const changes = get(OpenChanges)
    const forget = (accountId: string) =>
      get(Guard).runBoundary(() => changes.forgetPersonal(accountId), 'OpenChanges.forgetPersonal')
    get(AccountHooks).leftByChoice.push(forget)
    get(StartupTasks).addAfterFirstFrame('OpenChanges.sealEarlier', changes.sealEarlier)
  },
}
