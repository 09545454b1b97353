import { AsyncVariable } from '../async_context/async_variable'
import { AsyncMutex } from '../promises/async_mutex'
import {
  HttpEngineError,
  type HttpEngineRequest,
  type HttpEngineResponse,
  type HttpErrorKind,
  toResponse,
} from './http_message'

/**
 * In bytes. The browser reports bytes as sent once the system has buffered them. While the line moves these, and until
 * the answer comes, nothing more is reported.
 */
const mostBuffered = 1024 * 1024
/** In bytes per millisecond: what one upload gets of the slowest line, which two of them may share. */
const slowestPace = 8

/**
 * Sends one small and one large body at a time. If all shared a slow line, they would exceed their time limits. Small
 * ones do not wait for large ones, which can take minutes.
 */
export class Uploads {
  private readonly small = new AsyncMutex()
  private readonly large = new AsyncMutex()

  constructor(private readonly patience: number) {}

  async send(request: HttpEngineRequest, body: Blob | Uint8Array): Promise<HttpEngineResponse> {
    const { signal = new AbortController().signal } = request
    const size = body instanceof Blob ? body.size : body.length
    const turns = size > mostBuffered ? this.large : this.small
    try {
      return await turns.cancellable(signal, () => upload(request, body, size, this.patience))
    } catch (error) {
      throw error === signal.reason ? new HttpEngineError('cancelled', request) : error
    }
  }
}

/** Sends bytes through `XMLHttpRequest`, because `fetch` does not tell how much of them it has sent. */
function upload(
  request: HttpEngineRequest,
  body: Blob | Uint8Array,
  size: number,
  patience: number,
): Promise<HttpEngineResponse> {
  return new Promise((resolve, reject) => {
    const exchange = new XMLHttpRequest()
    const onSendProgress = request.onSendProgress && AsyncVariable.wrap(request.onSendProgress)
    let timer: ReturnType<typeof setTimeout> | undefined
    const longestSilence = patience + Math.min(size, mostBuffered) / slowestPace

    const cancel = () => fail('cancelled')
    const settle = () => {
      clearTimeout(timer)
      request.signal?.removeEventListener('abort', cancel)
    }
    const fail = (kind: HttpErrorKind) => {
      settle()
      reject(new HttpEngineError(kind, request))
      exchange.abort()
    }
    /** Restarts the timeout after progress. Without any further progress, the request fails with this `kind`. */
    const moved = (kind: HttpErrorKind) => {
      clearTimeout(timer)
      timer = setTimeout(() => fail(kind), kind === 'connection_timeout' ? patience : longestSilence)
    }

    exchange.upload.addEventListener('progress', ({ loaded, total }) => {
      moved('send_timeout')
      onSendProgress?.(loaded, total)
    })
    exchange.upload.onload = () => moved('receive_timeout')
    exchange.onprogress = () => moved('receive_timeout')
    exchange.onerror = () => fail('connection_error')
    exchange.onload = () => {
      settle()
      const headers = { get: (name: string) => exchange.getResponseHeader(name) }
      try {
        resolve(toResponse(request, exchange.status, headers, exchange.responseText))
      } catch (error) {
        reject(error)
      }
    }

    exchange.open(request.method, request.url)
    for (const [name, value] of Object.entries({ accept: 'application/json', ...request.headers })) {
      exchange.setRequestHeader(name, value)
    }
    if (request.signal?.aborted) return cancel()
    request.signal?.addEventListener('abort', cancel)
    moved('connection_timeout')
    // `slice` removes the type of a Blob. So no content type is sent unless `headers` has one.
    exchange.send(body.slice())
  })
}
