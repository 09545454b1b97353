/** Several steps of one sign-out have failed. The account is signed out nevertheless. */
export class AccountCleanupException extends Error {
  override readonly name = 'AccountCleanupException'

  constructor(readonly failures: readonly unknown[]) {
    super(`Account cleanup failed in ${failures.length} operations`)
  }
}
