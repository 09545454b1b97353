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

/** Removes the data of deleted accounts from this device. If this is interrupted, the next start continues. */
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
            // One of these tasks removes the names of the account's peers, which notifications would otherwise show.
            get(StartupTasks).runCleanup()
          },
        ),
    )
  },

  start(get) {
    get(StartupTasks).addAfterFirstFrame('DeletedAccounts', () => get(DeletedAccounts).finish())
  },
}
