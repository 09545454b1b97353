import { AuthStateManager } from '@/application/account/auth_state_manager'
import { DeletedAccounts } from '@/application/account/deleted_accounts'
import { RemovedMediaCleaner } from '@/application/chat/files/removed_media_cleaner'
import { StartupTasks } from '@/composition/start/startup_tasks'
import type { Subsystem } from '@/composition/subsystem'
import { UserProfileRepository } from '@/domain/profile/user_profile_repository'
import { AppDatabase } from '@/infrastructure/database/app_database'
import { PrivateFiles } from '@/platform/files/private_files'
import { Preferences } from '@/platform/preferences/preferences'
import { SecureStorage } from '@/platform/secure_storage/secure_storage'

/** Forgets accounts that exist no more, also when the application ended meanwhile. */
export const deletedAccounts: Subsystem = {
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
  },

  start(get) {
    // Not with the first screen: it needs what only comes behind that.
    get(StartupTasks).addAfterFirstFrame('DeletedAccounts', () => get(DeletedAccounts).finish())
  },
}
