export type HttpErrorKind =
  | 'connection_timeout'
  | 'send_timeout'
  | 'receive_timeout'
  | 'cancelled'
  | 'connection_error'
  | 'bad_response'
  | 'unknown'

export interface HttpEngineRequest {
  method: string
  url: string
  /** Names in lower case. */
  headers: Record<string, string>
  body?: unknown
  /** Free notes for interceptors; never sent. */
  extra: Record<string, unknown>
  responseType: 'json' | 'stream'
  signal?: AbortSignal
  onSendProgress?: (sent: number, total: number) => void
}

export interface HttpEngineResponse {
  status: number
  headers: Headers
  /** Decoded JSON, a text, null for no body, or a stream of chunks. */
  data: unknown
}

/** Every failure of a request, with what was sent and, where the server answered, its answer. */
export class HttpEngineError extends Error {
  override readonly name = 'HttpEngineError'

  constructor(
    readonly kind: HttpErrorKind,
    readonly request: HttpEngineRequest,
    readonly response: HttpEngineResponse | null = null,
    override readonly cause: unknown = null,
  ) {
    super(`${kind}${response ? ` ${response.status}` : ''}`)
  }
}

export interface HttpInterceptor {
  /** May change the request or refuse it by throwing. */
  onRequest?(request: HttpEngineRequest): Promise<HttpEngineRequest>
  /** Answers a response in place of the error, or throws. */
  onError?(error: HttpEngineError): Promise<HttpEngineResponse>
}
