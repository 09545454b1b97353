import {
  isRefusal,
  NetworkException,
  UnansweredException,
  UnknownServerException,
} from '@/core/exceptions/server_exception'
import { orNull, record } from '@/core/json/json_reader'
import {
  AppHttpClient,
  type ChangeOptions,
  type DownloadOptions,
  type HttpOptions,
  type UploadOptions,
} from '@/core/network/app_http_client'
import type { AppLanguageProvider } from '@/core/network/app_language_provider'
import { HttpResponse } from '@/core/network/http_response'
import type { NetworkAvailability } from '@/domain/device/network_availability'
import type { ServiceClock } from '@/infrastructure/device/service_clock'
import { deviceClock } from '@/platform/calendar/device_time'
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
    private readonly clock: Pick<ServiceClock, 'hear'>,
  ) {
    super()
  }

  get(url: URL, options?: HttpOptions): Promise<HttpResponse> {
    return this.request({ method: 'GET', url, ...options })
  }

  post(url: URL, options: ChangeOptions): Promise<HttpResponse> {
    return this.change({ method: 'POST', url, ...options })
  }

  put(url: URL, options: ChangeOptions): Promise<HttpResponse> {
    return this.change({ method: 'PUT', url, ...options })
  }

  patch(url: URL, options: ChangeOptions): Promise<HttpResponse> {
    return this.change({ method: 'PATCH', url, ...options })
  }

  delete(url: URL, options: ChangeOptions): Promise<HttpResponse> {
    return this.change({ method: 'DELETE', url, ...options })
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

  private async change({ ifUnanswered, ...message }: Message & ChangeOptions): Promise<HttpResponse> {
    const change = { ...message, mayChange: ifUnanswered !== 'nothingChanged' }
    try {
      return await this.request(change)
    } catch (error) {
      if (ifUnanswered !== 'sendAgain' || !(error instanceof UnansweredException)) throw error
      return this.request(change).catch((next) => {
        throw tells(next) ? next : error
      })
    }
  }

  private async request(message: Message): Promise<HttpResponse> {
    const { method, url, query, headers, body, requiresAuth = true, cancelToken, mayChange = false } = message
    const askedAt = deviceClock.now()
    const response = await this.send(
      {
        method,
        url: withQuery(url, query).href,
        headers: { 'accept-language': this.language.languageCode, ...lowerCased(headers) },
        body,
        extra: { requiresAuth, mayChange },
        signal: cancelToken?.signal,
      },
      (answer) => this.clock.hear(answer, askedAt),
    )
    return new HttpResponse(response.status, response.data)
  }

  private async send(
    request: HttpEngineRequest,
    onAnswer: (answer: HttpEngineResponse) => void = () => {},
  ): Promise<HttpEngineResponse> {
    if (!this.network.isAvailable) throw new NetworkException('no_internet')
    try {
      const answer = await this.engine.send(request)
      onAnswer(answer)
      return answer
    } catch (error) {
      if (error instanceof HttpEngineError && error.response) onAnswer(error.response)
      const isOpen =
        request.extra?.mayChange && error instanceof HttpEngineError && isUnanswered(error, request)
      throw isOpen ? new UnansweredException() : this.translate(error)
    }
  }

  private translate(error: unknown): unknown {
    if (!(error instanceof HttpEngineError)) return error
    // The browser does not say why a connection failed, but it knows whether there is a network at all.
    if (error.kind === 'connection_error' && !this.network.isAvailable)
      return new NetworkException('no_internet')
    return toServerException(error)
  }
}

interface Message extends HttpOptions {
  readonly method: string
  readonly url: URL
  readonly body?: unknown
  /** Whether the request may have changed something if no answer comes. */
  readonly mayChange?: boolean
}

/** Whether the service gave no answer to this request. A proxy may have answered in its place. */
function isUnanswered({ kind, request, response }: HttpEngineError, sent: HttpEngineRequest): boolean {
  // The error belongs to another request, such as the one for a new token, so this one was never carried out.
  if (request.method !== sent.method || request.url !== sent.url) return false
  if (kind !== 'bad_response') return kind !== 'cancelled' && kind !== 'unknown'
  return [502, 503, 504].includes(response?.status ?? 0) && !orNull(record)(response?.data)?.code
}

/**
 * Whether the error of the second attempt also holds for the first. Errors such as 401 or 429 do not: the first attempt
 * may have been carried out.
 */
const tells = (error: unknown): boolean =>
  isRefusal(error) || (error instanceof UnknownServerException && error.statusCode === 404)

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

/** A signed URL refuses a request that contains other credentials. */
function withoutCredentials(headers: HttpOptions['headers']): Record<string, string> {
  const { authorization, cookie, ...others } = lowerCased(headers)
  return others
}
