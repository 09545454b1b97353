import {
  HttpEngineError,
  type HttpEngineRequest,
  type HttpEngineResponse,
  type HttpErrorKind,
  toResponse,
} from './http_message'

/** Sends one request through `fetch`. It fails after `patience` milliseconds without progress. */
export async function exchange(request: HttpEngineRequest, patience: number): Promise<HttpEngineResponse> {
  const stalled = new AbortController()
  const signal = request.signal ? AbortSignal.any([request.signal, stalled.signal]) : stalled.signal

  /** Runs one step of the exchange. If it takes longer than `patience`, it fails with an error of this `kind`. */
  async function step<T>(kind: HttpErrorKind, action: () => Promise<T>): Promise<T> {
    const timer = setTimeout(() => stalled.abort(), patience)
    const ending = new AbortController()
    // A browser can miss an abort at the moment when the first bytes of the answer arrive. Without this promise the
    // request would never settle then.
    const aborted = new Promise<never>((_, reject) => {
      signal.addEventListener('abort', () => reject(signal.reason), { signal: ending.signal })
    })
    try {
      signal.throwIfAborted()
      return await Promise.race([action(), aborted])
    } catch (error) {
      const actual = request.signal?.aborted
        ? 'cancelled'
        : stalled.signal.aborted
          ? kind
          : 'connection_error'
      throw new HttpEngineError(actual, request, null, error)
    } finally {
      clearTimeout(timer)
      // Removes the listener. Otherwise the browser would keep the signal, and with it the whole exchange, in memory.
      ending.abort()
    }
  }

  async function* receive(body: ReadableStream<Uint8Array>): AsyncGenerator<Uint8Array> {
    const reader = body.getReader()
    try {
      while (true) {
        const { done, value } = await step('receive_timeout', () => reader.read())
        if (done) return
        yield value
      }
    } finally {
      // Frees the connection if the caller stopped reading early. After a failure of the body `cancel` rejects, which
      // does not matter.
      reader.cancel().catch(() => {})
    }
  }

  // Not inside a step, because a URL or a header that cannot be sent is a mistake of the caller, not a network error.
  const message = new Request(request.url, {
    method: request.method,
    headers: {
      accept: 'application/json',
      ...(request.body !== undefined && { 'content-type': 'application/json; charset=UTF-8' }),
      ...request.headers,
    },
    body: request.body === undefined ? null : JSON.stringify(request.body),
    credentials: 'omit',
    cache: 'no-store',
    signal,
  })
  const { ok, status, headers, body } = await step('connection_timeout', () => fetch(message))
  const chunks = body ? receive(body) : noChunks()
  return ok && request.responseType === 'stream'
    ? { status, headers, data: null, chunks }
    : toResponse(request, status, headers, await textOf(chunks))
}

async function* noChunks(): AsyncGenerator<Uint8Array> {}

async function textOf(chunks: AsyncIterable<Uint8Array>): Promise<string> {
  const decoder = new TextDecoder()
  let text = ''
  for await (const chunk of chunks) text += decoder.decode(chunk, { stream: true })
  return text + decoder.decode()
}
