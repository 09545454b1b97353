/**
 * What other services do when accounts come and go. Each subsystem adds its own while the application is put
 * together; the auth-state manager runs them in that order. None may call one of its locking operations.
 */
export class AccountHooks {
  /** A session ends, by signing out or by signing in anew: stop the account's running work. */
  readonly sessionRetired: ((userId: string) => Promise<void>)[] = []
  /** The account is leaving, its tokens still work: say goodbye to services. */
  readonly loggingOut: ((userId: string) => Promise<void>)[] = []
  /** The account is leaving: forget what memory holds of it. */
  readonly loggedOut: ((userId: string) => void)[] = []
  /** The accounts that are signed in now. */
  readonly accountsChanged: ((userIds: readonly string[]) => void)[] = []
}
