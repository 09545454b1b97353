import type { Observable } from 'rxjs'
import type { Result } from '@/core/errors/result'
import type { UserAccount } from '@/domain/account/user_account'

/** Which accounts are signed in on this device, and which of them is on screen. */
export interface AuthState {
  readonly currentUser: UserAccount | null
  readonly accounts: readonly UserAccount[]
}

/** Returns whether the session in which some work began is still the account's current one. */
export type SessionCheck = () => boolean

/**
 * Manages the signed-in accounts, their tokens and their sessions. Changes run one after another, together with their
 * `AccountHooks`. Reading never waits for them.
 */
export abstract class AuthStateManager {
  abstract readonly currentAuthState: AuthState
  /** Emits every new state, but not the present one on subscription: that is in `currentAuthState`. */
  abstract readonly authStateStream: Observable<AuthState>
  /** Emits the current account when it is replaced, for example by a switch, a sign-out or a change of its number. */
  abstract readonly currentUserStream: Observable<UserAccount | null>

  get accounts(): readonly UserAccount[] {
    return this.currentAuthState.accounts
  }

  get currentUserId(): string | null {
    return this.currentAuthState.currentUser?.userId ?? null
  }

  /** Signs the account in, or in again, and makes it the current one. */
  abstract login(account: UserAccount, accessToken: string, refreshToken: string): Promise<void>
  abstract switchAccount(userId: string): Promise<void>
  /** Removes the account even when parts of its clean-up fail; those errors are thrown afterwards. */
  abstract logoutAccount(userId: string): Promise<void>
  /** Runs `leave`, which signs the user out. If the sign-in ends first, `signInEnded` runs only if `leave` fails. */
  abstract whileLeaving<T>(userId: string, leave: () => Promise<Result<T>>): Promise<Result<T>>
  /**
   * Signs the account out, but only if it still has the expected access token and has not signed in again since the
   * call. The user is told, unless they are leaving anyway, or `isExplained` says that the caller tells them.
   */
  abstract logoutAccountIfCurrent(
    userId: string,
    expectedAccessToken: string | null,
    notice?: { isExplained: boolean },
  ): Promise<boolean>
  abstract updateAccountMobile(userId: string, mobileNumber: string): Promise<void>
  /** Stores refreshed tokens only if the account still holds the refresh token that was exchanged. */
  abstract updateTokensIfCurrent(
    userId: string,
    tokens: { accessToken: string; refreshToken: string; expectedRefreshToken: string },
  ): Promise<boolean>
  abstract getAccessTokenFor(userId: string): Promise<string | null>
  abstract getRefreshTokenFor(userId: string): Promise<string | null>
  /** Returns a check to call before each step of work for the account; null unless the account has a live session. */
  abstract captureSession(userId: string): SessionCheck | null
}
