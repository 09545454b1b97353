import { parseRange } from './byte_range'
import { type MediaRequest, mediaPath } from './media_request'

/** A file that can be read from any offset. */
export interface MediaSource {
  readonly contentType: string
  length(): Promise<number>
  /** Returns the window [start, end) of the file, piece by piece. */
  read(start: number, end: number): AsyncIterable<Uint8Array<ArrayBuffer>>
}

export interface MediaAnswer {
  readonly status: number
  readonly headers: Readonly<Record<string, string>>
  readonly body?: AsyncIterable<Uint8Array<ArrayBuffer>>
}

/**
 * Creates URLs for content that only this page can read, such as encrypted videos, so that a player can request any
 * part of it. Nobody can guess a URL, and none works after its page has been closed.
 */
export class MediaServer {
  private readonly sources = new Map<string, MediaSource>()

  constructor(
    /** Returns whether requests of players reach this server now. */
    readonly isReachable: () => Promise<boolean>,
  ) {}

  publish(source: MediaSource): string {
    const token = crypto.randomUUID()
    this.sources.set(token, source)
    return mediaPath + token
  }

  revoke(address: string): void {
    this.sources.delete(address.slice(mediaPath.length))
  }

  async answer({ path, method, range }: MediaRequest): Promise<MediaAnswer> {
    const source = this.sources.get(path.slice(mediaPath.length))
    if (!source) return { status: 404, headers: {} }
    if (method !== 'GET' && method !== 'HEAD') return { status: 405, headers: {} }
    const length = await source.length()
    const asked = parseRange(range, length)
    const headers = { 'accept-ranges': 'bytes' }
    if (asked.kind === 'unsatisfiable') {
      return { status: 416, headers: { ...headers, 'content-range': `bytes */${length}` } }
    }
    const { kind, start, end } = asked
    return {
      status: kind === 'partial' ? 206 : 200,
      headers: {
        ...headers,
        'content-type': source.contentType,
        // Decrypted content must not be stored in the browser's cache.
        'cache-control': 'no-store',
        'content-length': String(end - start),
        ...(kind === 'partial' && { 'content-range': `bytes ${start}-${end - 1}/${length}` }),
      },
      body: method === 'GET' ? await begin(source.read(start, end)) : undefined,
    }
  }
}

/**
 * Reads the first piece before the response begins, so that unreadable content fails with an error status. If the body
 * broke off instead, players would assume a bad connection and retry for minutes.
 */
async function begin<T>(pieces: AsyncIterable<T>): Promise<AsyncIterable<T>> {
  const iterator = pieces[Symbol.asyncIterator]()
  const first = await iterator.next()
  return (async function* () {
    if (first.done) return
    yield first.value
    yield* { [Symbol.asyncIterator]: () => iterator }
  })()
}
