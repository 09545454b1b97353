/**
 * - `refreshed`: the account has newer tokens than before; read the access token again.
 * - `rejected`: its refresh token is missing or refused; the sign-in is over.
 * - `temporaryFailure`: there are no new tokens for now, for example because there is no network.
 */
export type TokenRefreshResult = 'refreshed' | 'rejected' | 'temporaryFailure'

/** Exchanges an account's refresh token for new tokens. Simultaneous calls for the same account share one exchange. */
export abstract class TokenRefreshService {
  abstract refreshToken(userId: string): Promise<TokenRefreshResult>
}
