export interface AccountTokens {
  accessToken: string | null
  refreshToken: string | null
}

/**
 * Keeps the accounts' tokens in secure storage. Throws if the storage fails. Tokens that can no longer be decrypted
 * count as missing.
 */
export abstract class TokenRepository {
  /** Returns the accounts that have tokens on this device. No other account can be signed in. */
  abstract getUserIds(): Promise<string[]>
  abstract getTokens(userId: string): Promise<AccountTokens>
  abstract saveTokens(userId: string, accessToken: string, refreshToken: string): Promise<void>
  abstract deleteTokens(userId: string): Promise<void>
}
