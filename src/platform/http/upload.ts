import { AsyncVariable } from '../async_context/async_variable'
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
const mostBuffered = 768 * 1024
/** In bytes per millisecond. */
const slowestLine = 16

/** Sends bytes through `XMLHttpRequest`, because `fetch` does not tell how much of them it has sent. */
export function upload(
  request: HttpEngineRequest,
  body: Blob | Uint8Array,
  patience: number,
): Promise<HttpEngineResponse> {
  return new Promise((resolve, reject) => {
    const exchange = new XMLHttpRequest()
    const onSendProgress = request.onSendProgress && AsyncVariable.wrap(request.onSendProgress)
    let timer: ReturnType<typeof setTimeout> | undefined
    const size = body instanceof Blob ? body.size : body.length
    const longestSilence = patience + Math.min(size, mostBuffered) / slowestLine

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
