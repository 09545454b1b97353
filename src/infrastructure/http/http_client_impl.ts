import { NetworkException } from '@/core/exceptions/server_exception'
import {
  AppHttpClient,
  type DownloadOptions,
  type HttpBodyOptions,
  type HttpOptions,
  type UploadOptions,
} from '@/core/network/app_http_client'
import type { AppLanguageProvider } from '@/core/network/app_language_provider'
import { HttpResponse } from '@/core/network/http_response'
import type { NetworkAvailability } from '@/domain/device/network_availability'
import type { HttpEngine } from '@/platform/http/http_engine'
import {
  HttpEngineError,
  type HttpEngineRequest,
  type HttpEngineResponse,
} from '@/platform/http/http_message'
import { download } from './download'
import { toServerException } from './to_server_exception'

export class HttpClientImpl extends AppHttpClient {
  constructor(
    private readonly engine: HttpEngine,
    private readonly network: NetworkAvailability,
    private readonly language: AppLanguageProvider,
  ) {
    super()
  }

  get(url: URL, options?: HttpOptions): Promise<HttpResponse> {
    return this.request('GET', url, options)
  }

  post(url: URL, options?: HttpBodyOptions): Promise<HttpResponse> {
    return this.request('POST', url, options)
  }

  put(url: URL, options?: HttpBodyOptions): Promise<HttpResponse> {
    return this.request('PUT', url, options)
  }

  patch(url: URL, options?: HttpBodyOptions): Promise<HttpResponse> {
    return this.request('PATCH', url, options)
  }

  delete(url: URL, options?: HttpBodyOptions): Promise<HttpResponse> {
    return this.request('DELETE', url, options)
  }

  async putStream(url: URL, body: Blob | Uint8Array, options: UploadOptions = {}): Promise<void> {
    await this.send({
      method: 'PUT',
      url: url.href,
      headers: withoutCredentials(options.headers),
      body,
      extra: { requiresAuth: false },
      signal: options.cancelToken?.signal,
      onSendProgress: options.onSendProgress,
    })
  }

  async *getStream(url: URL, options: DownloadOptions = {}): AsyncGenerator<Uint8Array> {
    const { rangeStart, headers, cancelToken } = options
    const response = await this.send({
      method: 'GET',
      url: url.href,
      headers: {
        ...(rangeStart !== undefined && { range: `bytes=${rangeStart}-` }),
        ...withoutCredentials(headers),
      },
      extra: { requiresAuth: false },
      responseType: 'stream',
      signal: cancelToken?.signal,
    })
    try {
      yield* download(response, rangeStart ?? 0)
    } catch (error) {
      throw this.translate(error)
    }
  }

  private async request(method: string, url: URL, options: HttpBodyOptions = {}): Promise<HttpResponse> {
    const response = await this.send({
      method,
      url: withQuery(url, options.query).href,
      headers: { 'accept-language': this.language.languageCode, ...lowerCased(options.headers) },
      body: options.body,
      extra: { requiresAuth: options.requiresAuth ?? true },
      signal: options.cancelToken?.signal,
    })
    return new HttpResponse(response.status, response.data)
  }

  private async send(request: HttpEngineRequest): Promise<HttpEngineResponse> {
    if (!this.network.isAvailable) throw new NetworkException('no_internet')
    try {
      return await this.engine.send(request)
    } catch (error) {
      throw this.translate(error)
    }
  }

  private translate(error: unknown): unknown {
    if (!(error instanceof HttpEngineError)) return error
    // The browser does not say why a connection failed, but it knows when it has none.
    if (error.kind === 'connection_error' && !this.network.isAvailable)
      return new NetworkException('no_internet')
    return toServerException(error)
  }
}

function withQuery(url: URL, query: HttpOptions['query'] = {}): URL {
  const address = new URL(url)
  for (const [name, value] of Object.entries(query)) {
    if (value !== null && value !== undefined) address.searchParams.append(name, String(value))
  }
  return address
}

function lowerCased(headers: HttpOptions['headers'] = {}): Record<string, string> {
  return Object.fromEntries(Object.entries(headers).map(([name, value]) => [name.toLowerCase(), value]))
}

/** A signed address refuses a request that carries other credentials. */
function withoutCredentials(headers: HttpOptions['headers']): Record<string, string> {
  const { authorization, cookie, ...others } = lowerCased(headers)
  return others
}
