import type { CancellationToken } from './cancellation_token'
import type { HttpResponse } from './http_response'

export interface HttpOptions {
  /** Entries that are null or undefined are left out. */
  query?: Readonly<Record<string, string | number | boolean | null | undefined>>
  headers?: Readonly<Record<string, string>>
  /** True by default: the request contains the account's token, and has to run in an `AccountContext`. */
  requiresAuth?: boolean
  cancelToken?: CancellationToken
}

/**
 * What to do if a request gets no answer, although it may have been carried out:
 * - `nothingChanged`: the request only asks for something, and can simply be repeated.
 * - `sendAgain`: a second request does no harm, because it sets a state or contains an idempotency key. It is sent once
 *   more automatically. If that fails, too, the change counts as unanswered, unless the error also holds for the first
 *   request.
 * - `leaveOpen`: a second request would be carried out twice, or be refused. The caller finds out what became of the
 *   first one, best with `OpenChanges`.
 */
export type IfUnanswered = 'nothingChanged' | 'sendAgain' | 'leaveOpen'

export interface ChangeOptions extends HttpOptions {
  /** Sent as JSON. */
  body?: unknown
  ifUnanswered: IfUnanswered
}

export interface UploadOptions {
  headers?: Readonly<Record<string, string>>
  cancelToken?: CancellationToken
  onSendProgress?: (sent: number, total: number) => void
}

export interface DownloadOptions {
  headers?: Readonly<Record<string, string>>
  /** The position of the first byte to download. */
  rangeStart?: number
  cancelToken?: CancellationToken
}

/**
 * Sends HTTP requests to the back-end services. A failed request throws a `ServerException`; offline it does so at
 * once. An `UnansweredException` means that a change was sent and got no answer: callers must not tell the user that it
 * failed.
 */
export abstract class AppHttpClient {
  abstract get(url: URL, options?: HttpOptions): Promise<HttpResponse>
  abstract post(url: URL, options: ChangeOptions): Promise<HttpResponse>
  abstract put(url: URL, options: ChangeOptions): Promise<HttpResponse>
  abstract patch(url: URL, options: ChangeOptions): Promise<HttpResponse>
  abstract delete(url: URL, options: ChangeOptions): Promise<HttpResponse>

  /** Uploads bytes to a signed URL, without the account's token. */
  abstract putStream(url: URL, body: Blob | Uint8Array, options?: UploadOptions): Promise<void>

  /** Downloads from a signed URL. The request is sent when the iteration begins. */
  abstract getStream(url: URL, options?: DownloadOptions): AsyncIterable<Uint8Array>
}
