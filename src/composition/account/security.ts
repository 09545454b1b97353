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
}
