export interface AccountTokens {
  accessToken: string | null
  refreshToken: string | null
}

/** The accounts' tokens in secure storage. Its errors reach the caller. */
export abstract class TokenRepository {
  /** Whose tokens there are; nobody else can be signed in. */
  abstract getUserIds(): Promise<string[]>
  abstract getTokens(userId: string): Promise<AccountTokens>
  abstract saveTokens(userId: string, accessToken: string, refreshToken: string): Promise<void>
  abstract deleteTokens(userId: string): Promise<void>
}
