import type { Observable } from 'rxjs'
import type { Result } from '@/core/errors/result'
import type { UserAccount } from '@/domain/account/user_account'

/** Which accounts are signed in on this device, and which of them is on screen. */
export interface AuthState {
  readonly currentUser: UserAccount | null
  readonly accounts: readonly UserAccount[]
}

/** Whether the sign-in under which some work began is still the account's live one. */
export type SessionCheck = () => boolean

/**
 * The one owner of signed-in accounts, their tokens and their sessions. Changes run one after another, with their
 * `AccountHooks`; questions are answered at once.
 */
export abstract class AuthStateManager {
  abstract readonly currentAuthState: AuthState
  /** Every new state; a new listener reads the present one from `currentAuthState`. */
  abstract readonly authStateStream: Observable<AuthState>
  /** The current account whenever it becomes another object: after a switch, a new sign-in or a new number. */
  abstract readonly currentUserStream: Observable<UserAccount | null>

  get accounts(): readonly UserAccount[] {
    return this.currentAuthState.accounts
  }

  get currentUserId(): string | null {
    return this.currentAuthState.currentUser?.userId ?? null
  }

  /** Signs the account in, or in anew, and makes it the current one. */
  abstract login(account: UserAccount, accessToken: string, refreshToken: string): Promise<void>
  abstract switchAccount(userId: string): Promise<void>
  /** Removes the account even when parts of its clean-up fail; those errors are thrown afterwards. */
  abstract logoutAccount(userId: string): Promise<void>
  /** The user wants to leave the account: that its sign-in has ended is news to them only when `leave` fails. */
  abstract whileLeaving<T>(userId: string, leave: () => Promise<Result<T>>): Promise<Result<T>>
  /**
   * Signs the account out only if its session and its access token are still the expected ones. Its user is told,
   * unless the caller explains it.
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
  /** A check to call before each step of work done for the account; null when it is not signed in. */
  abstract captureSession(userId: string): SessionCheck | null
}
