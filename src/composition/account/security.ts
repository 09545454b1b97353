import type { Subsystem } from '@/composition/subsystem'
import { lazyViews } from '@/platform/navigation/lazy_view'
import { SecurityRouteBuilder } from '@/presentation/features/account/security/routing/security_route_builder'

const pages = lazyViews(() => import('./security_pages'))

/** The pages for an account's security: its key, the backup of the key, two-step verification and devices. */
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
