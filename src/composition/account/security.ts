import { AuthStateManager } from '@/application/account/auth_state_manager'
import { DeletedAccounts } from '@/application/account/deleted_accounts'
import { RemovedMediaCleaner } from '@/application/chat/files/removed_media_cleaner'
import { StartupTasks } from '@/composition/start/startup_tasks'
import type { Subsystem } from '@/composition/subsystem'
import { UserProfileRepository } from '@/domain/profile/user_profile_repository'
import { AppDatabase } from '@/infrastructure/database/app_database'
import { PrivateFiles } from '@/platform/files/private_files'
import { lazyViews } from '@/platform/navigation/lazy_view'
import { Preferences } from '@/platform/preferences/preferences'
import { SecureStorage } from '@/platform/secure_storage/secure_storage'
import { SecurityRouteBuilder } from '@/presentation/features/account/security/routing/security_route_builder'

const pages = lazyViews(() => import('./security_pages'))

/** Where users see to the safety of an account: its key, its backup, its passwords and devices. */
export const security: Subsystem = {
  register(services) {
    services.add(
      DeletedAccounts,
      (get) =>
        new DeletedAccounts(
          get(AuthStateManager),
          get(UserProfileRepository),
          get(Preferences),
          async (accountId) => {
            const { AccountRemains } = await import('@/infrastructure/account/account_remains')
            const stores = [
              get(AppDatabase),
              get(SecureStorage),
              get(Preferences),
              get(PrivateFiles),
            ] as const
            await new AccountRemains(...stores).delete(accountId)
            await get(RemovedMediaCleaner).discardUnknown()
            // Among them that of the names which notifications use.
            get(StartupTasks).runCleanup()
          },
        ),
    )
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
