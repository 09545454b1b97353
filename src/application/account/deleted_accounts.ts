import { type Result, valueOr } from '@/core/errors/result'
import type { UserProfileRepository } from '@/domain/profile/user_profile_repository'
import type { Preferences } from '@/platform/preferences/preferences'
import type { AuthStateManager } from './auth_state_manager'

export const deletedAccountPrefix = 'deleted_account_'
const isOpen = 'asked'

/** Deletes the data of a deleted account from this device. If the application ends before, the next start continues. */
export class DeletedAccounts {
  constructor(
    private readonly accounts: Pick<AuthStateManager, 'accounts' | 'logoutAccount' | 'whileLeaving'>,
    private readonly profiles: Pick<UserProfileRepository, 'getRemote'>,
    private readonly preferences: Preferences,
    /** Deletes the data that is stored only for this account. Can be repeated safely. */
    private readonly deleteRemains: (accountId: string) => Promise<void>,
  ) {}

  /** Notes the deletion before `ask` requests it, because the application may end before the answer arrives. */
  async expect(accountId: string, ask: () => Promise<Result<void>>): Promise<Result<void>> {
    await this.preferences.set(deletedAccountPrefix + accountId, isOpen)
    return this.accounts.whileLeaving(accountId, ask)
  }

  async forget(accountId: string): Promise<void> {
    await this.preferences.set(deletedAccountPrefix + accountId, true)
    await this.leave(accountId)
  }

  /**
   * Finds out whether the account has been deleted. If that is certain, deletes its data here and returns true. Refused
   * tokens would be no proof, and deleted data such as keys cannot be restored. So this asks for the public profile,
   * which needs no sign-in to the account.
   */
  async settle(accountId: string): Promise<boolean> {
    const profile = await this.profiles.getRemote(accountId)
    const isDeleted = valueOr(profile, null)?.isDeleted ?? false
    if (isDeleted) await this.forget(accountId)
    else if (profile.ok) await this.preferences.remove(deletedAccountPrefix + accountId)
    return isDeleted
  }

  /** Called at the start. Completes interrupted deletions, and deletes what was still written after a completed one. */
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
