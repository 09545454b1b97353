import type { AuthStateManager } from '@/application/account/auth_state_manager'
import { AccountContext } from '@/core/context/account_context'
import type { ErrorSink } from '@/core/errors/error_sink'
import type { TokenRefreshServiceImpl } from '@/infrastructure/account/token_refresh_service_impl'
import type { HttpEngine, HttpInterceptor } from '@/platform/http/http_engine'
import {
  HttpEngineError,
  type HttpEngineRequest,
  type HttpEngineResponse,
} from '@/platform/http/http_message'

const scheme = 'Bearer '

/**
 * Adds the token of the account for which a request runs, which need not be the account on screen. If the token is
 * refused, refreshes it and sends the request once more.
 */
export class AuthInterceptor implements HttpInterceptor {
  constructor(
    /** Has no interceptors, so that a second refusal reaches the caller. */
    private readonly retryEngine: HttpEngine,
    private readonly tokenRefresh: Pick<TokenRefreshServiceImpl, 'renew'>,
    private readonly authState: Pick<AuthStateManager, 'getAccessTokenFor' | 'logoutAccountIfCurrent'>,
    private readonly sink: ErrorSink,
  ) {}

  async onRequest(request: HttpEngineRequest): Promise<HttpEngineRequest> {
    if (request.extra?.requiresAuth === false) return request
    const accountId = AccountContext.currentId
    const token = await this.authState.getAccessTokenFor(accountId)
    return withToken({ ...request, extra: { ...request.extra, accountId } }, token)
  }

  async onError(error: HttpEngineError): Promise<HttpEngineResponse> {
    const accountId = error.request.extra?.accountId
    if (error.response?.status !== 401 || typeof accountId !== 'string') throw error
    try {
      const token = await this.usableToken(accountId, sentToken(error.request))
      if (token) return await this.retryEngine.send(withToken(error.request, token))
    } catch (next) {
      if (next instanceof HttpEngineError) throw next
      // Something else has failed, such as a part of the sign-out. The caller still gets the original refusal.
      this.sink.capture(next, 'AuthInterceptor.onError')
    }
    throw error
  }

  /** Returns a newer token than the refused one; null if there is none. */
  private async usableToken(accountId: string, refused: string | null): Promise<string | null> {
    const stored = await this.authState.getAccessTokenFor(accountId)
    // The tokens were renewed since this request was sent, for example by another request.
    if (stored !== null && refused !== null && stored !== refused) return stored
    const result = await this.tokenRefresh.renew(accountId, refused)
    if (result instanceof HttpEngineError) throw result
    if (result === 'temporaryFailure') return null
    if (result === 'rejected' && (await this.authState.logoutAccountIfCurrent(accountId, stored))) return null
    return this.authState.getAccessTokenFor(accountId)
  }
}

function withToken(request: HttpEngineRequest, token: string | null): HttpEngineRequest {
  const { authorization, ...headers } = request.headers ?? {}
  return { ...request, headers: token === null ? headers : { ...headers, authorization: scheme + token } }
}

function sentToken({ headers }: HttpEngineRequest): string | null {
  const authorization = headers?.authorization
  return authorization?.startsWith(scheme) ? authorization.slice(scheme.length) : null
}
