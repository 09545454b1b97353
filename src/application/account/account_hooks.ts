import type { UserAccount } from '@/domain/account/user_account'

/**
 * What other services do when accounts come and go. Each subsystem adds its own while the application is put
 * together; the auth-state manager runs them in that order, and meanwhile changes nothing else. So none may wait
 * for one of its changes, nor for a request with the account's token: that may need a new one, which is a change.
 */
export class AccountHooks {
  /** A session ends, by signing out or by signing in anew: stop the account's running work. */
  readonly sessionRetired: ((userId: string) => Promise<void>)[] = []
  /** The account is leaving: end what runs for it outside of this page, such as push messages. */
  readonly loggingOut: ((userId: string) => Promise<void>)[] = []
  /** The account is leaving: forget what memory holds of it. */
  readonly loggedOut: ((userId: string) => void)[] = []
  /** The user has signed the account out, or deleted it: forget what they had begun. The service's word is no reason. */
  readonly leftByChoice: ((userId: string) => void)[] = []
  /** The service no longer takes the account's tokens. It is signed out by now, which its user did not ask for. */
  readonly signInEnded: ((account: UserAccount) => void)[] = []
  /** The accounts that are signed in now. */
  readonly accountsChanged: ((userIds: readonly string[]) => void)[] = []
}
