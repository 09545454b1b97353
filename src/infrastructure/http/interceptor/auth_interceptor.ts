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
 * Gives each request the token of the account that it runs for, which need not be the one on screen. A refused
 * token is refreshed and the request sent once more.
 */
export class AuthInterceptor implements HttpInterceptor {
  constructor(
    /** Without interceptors, so that a second refusal reaches the caller. */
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
      // Parts of the sign-out have failed. The caller learns of the refusal that led to it.
      this.sink.capture(next, 'AuthInterceptor.onError')
    }
    throw error
  }

  /** A newer token than the refused one, or null when there is none to be had. */
  private async usableToken(accountId: string, refused: string | null): Promise<string | null> {
    const stored = await this.authState.getAccessTokenFor(accountId)
    // Another request has refreshed the tokens since this one left.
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
