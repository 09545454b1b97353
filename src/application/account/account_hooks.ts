import type { UserAccount } from '@/domain/account/user_account'

/**
 * Callbacks with which other services react to accounts that sign in or out. Each subsystem adds its own when it
 * starts. `AuthStateManager` runs them in the order in which they were added, and starts no other change until they are
 * done. So a hook must not wait for such a change, nor for a request with the account's token, which may have to be
 * refreshed: that would be a deadlock.
 */
export class AccountHooks {
  /** A session ends, because the account signs out or signs in again: stop the work that runs for it. */
  readonly sessionRetired: ((userId: string) => Promise<void>)[] = []
  /** The account is signing out: end what runs for it outside of this page, such as push messages. */
  readonly loggingOut: ((userId: string) => Promise<void>)[] = []
  /** The account is signing out: drop what is cached for it. */
  readonly loggedOut: ((userId: string) => void)[] = []
  /** The user, not the service, has signed the account out, or has deleted it: delete unfinished work. */
  readonly leftByChoice: ((userId: string) => void)[] = []
  /** The service has ended the account's sign-in. Not called if the user has left meanwhile, or is told otherwise. */
  readonly signInEnded: ((account: UserAccount) => void)[] = []
  /** Called with all signed-in accounts: after they were loaded at the start, and after each sign-in or sign-out. */
  readonly accountsChanged: ((userIds: readonly string[]) => void)[] = []
}
