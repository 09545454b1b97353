import type { Preferences } from '@/platform/preferences/preferences'
import type { AuthStateManager } from './auth_state_manager'

export const deletedAccountPrefix = 'deleted_account_'

/** Sees to it that an account which exists no more leaves nothing on this device, even if the application ends. */
export class DeletedAccounts {
  constructor(
    private readonly accounts: Pick<AuthStateManager, 'accounts' | 'logoutAccount'>,
    private readonly preferences: Preferences,
    /** Deletes what is stored for the account alone; nothing happens when it is done again. */
    private readonly deleteRemains: (accountId: string) => Promise<void>,
  ) {}

  async forget(accountId: string): Promise<void> {
    await this.preferences.set(deletedAccountPrefix + accountId, true)
    await this.leave(accountId)
  }

  /** For the start: what was cut short, and what work that still ran has written since. */
  async finish(): Promise<void> {
    for (const key of this.preferences.keys(deletedAccountPrefix)) {
      await this.leave(key.slice(deletedAccountPrefix.length))
      await this.preferences.remove(key)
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
