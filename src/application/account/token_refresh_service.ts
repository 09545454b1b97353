/**
 * - `refreshed`: the account holds newer tokens than before; read the access token again.
 * - `rejected`: its refresh token is missing or refused; the sign-in is over.
 * - `temporaryFailure`: not now; the tokens are as they were.
 */
export type TokenRefreshResult = 'refreshed' | 'rejected' | 'temporaryFailure'

/** Exchanges an account's refresh token, once at a time for each account. */
export abstract class TokenRefreshService {
  abstract refreshToken(userId: string): Promise<TokenRefreshResult>
}
