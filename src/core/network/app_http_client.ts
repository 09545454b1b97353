import type { CancellationToken } from './cancellation_token'
import type { HttpResponse } from './http_response'

export interface HttpOptions {
  /** Entries that are null or undefined are left out. */
  query?: Readonly<Record<string, string | number | boolean | null | undefined>>
  headers?: Readonly<Record<string, string>>
  /** False for a request that goes out without the account's token. Others need an `AccountContext`. */
  requiresAuth?: boolean
  cancelToken?: CancellationToken
}

/**
 * What to do when no answer comes to a request that may have been carried out all the same:
 * - `nothingChanged`: it only asks, and can be asked again.
 * - `sendAgain`: it says how things shall be, or carries a key, so a second one changes nothing more. It goes out once
 *   more by itself, and the second answer counts.
 * - `leaveOpen`: a second one would do it twice, or be refused. Who sends it finds out what has become of it, best
 *   through `OpenChanges`.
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
  /** The first byte that is wanted. */
  rangeStart?: number
  cancelToken?: CancellationToken
}

/**
 * The one way to the back-end services. Each failed request throws one `ServerException`; offline it does so
 * at once. Nobody may call a change that was sent and not answered a failure: that is an `UnansweredException`.
 */
export abstract class AppHttpClient {
  abstract get(url: URL, options?: HttpOptions): Promise<HttpResponse>
  abstract post(url: URL, options: ChangeOptions): Promise<HttpResponse>
  abstract put(url: URL, options: ChangeOptions): Promise<HttpResponse>
  abstract patch(url: URL, options: ChangeOptions): Promise<HttpResponse>
  abstract delete(url: URL, options: ChangeOptions): Promise<HttpResponse>

  /** Uploads bytes to an address that is its own permission: without the account's token. */
  abstract putStream(url: URL, body: Blob | Uint8Array, options?: UploadOptions): Promise<void>

  /** Downloads from such an address, once somebody listens. */
  abstract getStream(url: URL, options?: DownloadOptions): AsyncIterable<Uint8Array>
}
