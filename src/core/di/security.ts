/*
 * Registers the routes of the security settings and nothing else. Each method picks one builder
 * from a lazily imported module and passes on the locator.
 */
import { lazyViews } from '@/platform/navigation/lazy_view'
import { SecurityRouteBuilder } from '@/presentation/features/settings/security/routing/security_route_builder'
import type { Subsystem } from './subsystem'

const pages = lazyViews(() => import('./pages/security_pages'))

/** Where users see to the safety of an account: its key, its backup, its passwords and devices. */
export const security: Subsystem = {
  presentation(services) {
    services.registerLazySingleton(SecurityRouteBuilder, () => ({
      buildSettings: () => pages(({ buildSettings }) => buildSettings(services)),
      buildBackup: () => pages(({ buildBackup }) => buildBackup(services)),
      buildTwoFactor: (isOn) => pages(({ buildTwoFactor }) => buildTwoFactor(services, isOn)),
      // The arguments travel unchanged: a call with the id 'u1' ends in buildSessions(services,
      // 'u1'), which gives that id to the cubit.
      buildSessions: (userId) => pages(({ buildSessions }) => buildSessions(services, userId)),
      buildIdentityRecovery: (recovery) =>
        pages(({ buildIdentityRecovery }) => buildIdentityRecovery(services, recovery)),
    }))
  },
}
