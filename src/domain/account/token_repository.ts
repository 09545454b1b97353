export interface AccountTokens {
  accessToken: string | null
  refreshToken: string | null
}

/**
 * Keeps the accounts' tokens in secure storage. Throws if the storage fails. `getTokens` returns null for tokens that
 * can no longer be decrypted.
 */
export abstract class TokenRepository {
  /** Returns the ids of the accounts that have tokens on this device. An account without tokens is not signed in. */
  abstract getUserIds(): Promise<string[]>
  abstract getTokens(userId: string): Promise<AccountTokens>
  abstract saveTokens(userId: string, accessToken: string, refreshToken: string): Promise<void>
  abstract deleteTokens(userId: string): Promise<void>
}
