import type { AccountDeactivationNotice } from '@/application/account/account_deactivation_notice'
import type { AuthStateManager } from '@/application/account/auth_state_manager'
import { type TokenRefreshResult, TokenRefreshService } from '@/application/account/token_refresh_service'
import type { ErrorSink } from '@/core/errors/error_sink'
import { enveloped, object, orNull, record, text } from '@/core/json/json_reader'
import type { HttpEngine } from '@/platform/http/http_engine'
import { HttpEngineError } from '@/platform/http/http_message'

interface Credentials {
  accessToken: string | null
  refreshToken: string
}

const readTokens = enveloped(
  object((field) => ({
    accessToken: field('accessToken', orNull(text), null) ?? field('token', orNull(text), null),
    refreshToken: field('refreshToken', orNull(text), null),
  })),
  'data',
)

/** The result of a refresh, or the error if the network or the service has failed. */
type Outcome = TokenRefreshResult | HttpEngineError

export class TokenRefreshServiceImpl extends TokenRefreshService {
  private readonly running = new Map<string, Promise<Outcome>>()

  constructor(
    /** Must not have the interceptor that calls this service: a refused refresh would wait for itself. */
    private readonly http: HttpEngine,
    private readonly refreshUrl: () => string,
    private readonly accounts: AuthStateManager,
    private readonly sink: ErrorSink,
    private readonly deactivation: AccountDeactivationNotice,
  ) {
    super()
  }

  async refreshToken(userId: string): Promise<TokenRefreshResult> {
    const outcome = await this.renew(userId)
    return outcome instanceof HttpEngineError ? 'temporaryFailure' : outcome
  }

  /**
   * Like `refreshToken`, but also returns the error. `refused`: the access token that the service refused in the
   * caller's own request. If the account has another one by now, no refresh is needed.
   */
  renew(userId: string, refused: string | null = null): Promise<Outcome> {
    const running = this.running.get(userId)
    if (running) return running
    const refresh = this.refresh(userId, refused).finally(() => this.running.delete(userId))
    this.running.set(userId, refresh)
    return refresh
  }

  private async refresh(userId: string, refused: string | null): Promise<Outcome> {
    try {
      const accessToken = await this.accounts.getAccessTokenFor(userId)
      if (refused !== null && accessToken !== null && accessToken !== refused) return 'refreshed'
      const refreshToken = await this.accounts.getRefreshTokenFor(userId)
      return refreshToken ? await this.exchange(userId, { accessToken, refreshToken }) : 'rejected'
    } catch (error) {
      this.report(error, userId)
      return 'temporaryFailure'
    }
  }

  private report(error: unknown, userId: string): void {
    this.sink.capture(error, 'TokenRefreshService.refreshToken', { context: { userId } })
  }

  private async exchange(userId: string, used: Credentials): Promise<Outcome> {
    const request = { method: 'POST', url: this.refreshUrl(), body: { refreshToken: used.refreshToken } }
    let answer: unknown
    try {
      answer = (await this.http.send(request)).data
    } catch (error) {
      if (!(error instanceof HttpEngineError)) throw error
      const { response } = error
      if (!response || response.status === 429 || response.status >= 500) return error
      return response.status === 401 ? this.refused(userId, used, response.data) : 'temporaryFailure'
    }
    const tokens = orNull(readTokens)(answer)
    // An answer without an access token came from somebody else, for example from a Wi-Fi network with its own sign-in
    // page.
    if (!tokens?.accessToken) return new HttpEngineError('connection_error', request)
    const superseded = await this.superseded(userId, used)
    if (superseded) return superseded
    const stored = await this.accounts.updateTokensIfCurrent(userId, {
      accessToken: tokens.accessToken,
      refreshToken: tokens.refreshToken || used.refreshToken,
      expectedRefreshToken: used.refreshToken,
    })
    return stored ? 'refreshed' : 'temporaryFailure'
  }

  private async refused(userId: string, used: Credentials, answer: unknown): Promise<TokenRefreshResult> {
    const superseded = await this.superseded(userId, used)
    if (superseded) return superseded
    const { code, Code } = orNull(record)(answer) ?? {}
    if ((code ?? Code) !== 'security.authentication.account_deactivated') return 'rejected'
    const account = this.accounts.accounts.find((signedIn) => signedIn.userId === userId)
    const isSignedOut = await this.accounts
      .logoutAccountIfCurrent(userId, used.accessToken, { isExplained: true })
      .catch((error: unknown) => {
        // Only parts of the clean-up have failed. The account is signed out all the same, and the user must learn why.
        this.report(error, userId)
        return true
      })
    if (isSignedOut && account) {
      this.deactivation.showFor(account)
      return 'rejected'
    }
    return (await this.superseded(userId, used)) ?? 'temporaryFailure'
  }

  /**
   * Returns null if the account still has the refresh token that was sent. Otherwise that token was replaced or deleted
   * meanwhile, and this returns the result for the caller.
   */
  private async superseded(userId: string, used: Credentials): Promise<TokenRefreshResult | null> {
    const present = await this.accounts.getRefreshTokenFor(userId)
    if (!present) return 'temporaryFailure'
    return present === used.refreshToken ? null : 'refreshed'
  }
}
