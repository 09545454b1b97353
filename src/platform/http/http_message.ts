export interface HttpEngineRequest {
  method: string
  url: string
  /** Names in lower case. */
  headers?: Readonly<Record<string, string>>
  /** A Blob or bytes go out as they are, everything else as JSON. */
  body?: unknown
  /** Data for interceptors. It is never sent. */
  extra?: Readonly<Record<string, unknown>>
  /** With "stream" the answer has `chunks` in place of `data`. */
  responseType?: 'json' | 'stream'
  signal?: AbortSignal
  /** Only called for a body that is a Blob or bytes. */
  onSendProgress?: (sent: number, total: number) => void
}

export interface HttpEngineResponse {
  status: number
  headers: Pick<Headers, 'get'>
  /** Decoded JSON, a text, or null for no body. */
  data: unknown
  /** The body, in pieces as they arrive. Leaving the loop early ends the request. */
  chunks?: AsyncIterable<Uint8Array>
}

export type HttpErrorKind =
  | 'connection_timeout'
  | 'send_timeout'
  | 'receive_timeout'
  | 'cancelled'
  | 'connection_error'
  | 'bad_response'
  | 'unknown'

/** The error of a failed request, with the request and, if the server answered with an error status, the response. */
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

/**
 * Returns the response with its decoded body, or throws if its status is not 200 to 299. Invalid JSON stays a text,
 * because the caller knows which data it expects.
 */
export function toResponse(
  request: HttpEngineRequest,
  status: number,
  headers: HttpEngineResponse['headers'],
  body: string,
): HttpEngineResponse {
  const response = { status, headers, data: decode(body, headers.get('content-type') ?? '') }
  if (status < 200 || status > 299) throw new HttpEngineError('bad_response', request, response)
  return response
}

function decode(body: string, contentType: string): unknown {
  if (body === '') return null
  if (!/\bjson\b/i.test(contentType)) return body
  try {
    return JSON.parse(body)
  } catch {
    return body
  }
}
