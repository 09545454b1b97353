import { type Result, valueOr } from '@/core/errors/result'
import type { UserProfileRepository } from '@/domain/profile/user_profile_repository'
import type { Preferences } from '@/platform/preferences/preferences'
import type { AuthStateManager } from './auth_state_manager'

export const deletedAccountPrefix = 'deleted_account_'
const isOpen = 'asked'

/** Sees to it that an account which exists no more leaves nothing on this device, even if the application ends. */
export class DeletedAccounts {
  constructor(
    private readonly accounts: Pick<AuthStateManager, 'accounts' | 'logoutAccount' | 'whileLeaving'>,
    private readonly profiles: Pick<UserProfileRepository, 'getRemote'>,
    private readonly preferences: Preferences,
    /** Deletes what is stored for the account alone; nothing happens when it is done again. */
    private readonly deleteRemains: (accountId: string) => Promise<void>,
  ) {}

  /** The service is about to be asked for it, and nobody may live to hear the answer. */
  async expect(accountId: string, ask: () => Promise<Result<void>>): Promise<Result<void>> {
    await this.preferences.set(deletedAccountPrefix + accountId, isOpen)
    return this.accounts.whileLeaving(accountId, ask)
  }

  async forget(accountId: string): Promise<void> {
    await this.preferences.set(deletedAccountPrefix + accountId, true)
    await this.leave(accountId)
  }

  /**
   * Forgets the account if it has been deleted, and answers that. A sign-in that the service takes no more proves nothing,
   * and what is here, keys among it, could not be had again. But everybody may ask whether there is such a user.
   */
  async settle(accountId: string): Promise<boolean> {
    const profile = await this.profiles.getRemote(accountId)
    const isDeleted = valueOr(profile, null)?.isDeleted ?? false
    if (isDeleted) await this.forget(accountId)
    else if (profile.ok) await this.preferences.remove(deletedAccountPrefix + accountId)
    return isDeleted
  }

  /** For the start: what was cut short, and what work that still ran has written since. */
  async finish(): Promise<void> {
    for (const key of this.preferences.keys(deletedAccountPrefix)) {
      const accountId = key.slice(deletedAccountPrefix.length)
      if (this.preferences.getString(key) === isOpen) {
        await this.settle(accountId)
      } else {
        await this.leave(accountId)
        await this.preferences.remove(key)
      }
    }
  }

  private async leave(accountId: string): Promise<void> {
    try {
      const isSignedIn = this.accounts.accounts.some(({ userId }) => userId === accountId)
      if (isSignedIn) await this.accounts.logoutAccount(accountId)
    } finally {
      await this.deleteRemains(accountId)
    }
  }
}
