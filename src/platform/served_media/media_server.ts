import { parseRange } from './byte_range'
import { type MediaRequest, mediaPath } from './media_request'

/** A file that can be read from any place. */
export interface MediaSource {
  readonly contentType: string
  length(): Promise<number>
  /** The window [start, end), piece by piece. */
  read(start: number, end: number): AsyncIterable<Uint8Array<ArrayBuffer>>
}

export interface MediaAnswer {
  readonly status: number
  readonly headers: Readonly<Record<string, string>>
  readonly body?: AsyncIterable<Uint8Array<ArrayBuffer>>
}

/**
 * Gives addresses to contents that only this page can read, such as sealed videos, so that a player can ask for
 * any part of them. Nobody can guess an address, and none outlives its page.
 */
export class MediaServer {
  private readonly sources = new Map<string, MediaSource>()

  constructor(
    /** Whether players get through to it now. */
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
        // What was sealed must not stay in the clear anywhere.
        'cache-control': 'no-store',
        'content-length': String(end - start),
        ...(kind === 'partial' && { 'content-range': `bytes ${start}-${end - 1}/${length}` }),
      },
      body: method === 'GET' ? await begin(source.read(start, end)) : undefined,
    }
  }
}

/**
 * What cannot be read must fail before the answer begins: players take a body that breaks off for a bad connection, and
 * ask again for minutes.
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
