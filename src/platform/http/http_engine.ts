import { exchange } from './exchange'
import { HttpEngineError, type HttpEngineRequest, type HttpEngineResponse } from './http_message'
import { Uploads } from './upload'

export interface HttpInterceptor {
  /** May change the request or refuse it by throwing. */
  onRequest?(request: HttpEngineRequest): Promise<HttpEngineRequest>
  /** Returns a response in place of the error, or throws. */
  onError?(error: HttpEngineError): Promise<HttpEngineResponse>
}

/** Sends requests without the browser's cookies and cache. An answer outside 200 to 299 is an error. */
export class HttpEngine {
  readonly interceptors: HttpInterceptor[] = []
  private readonly uploads: Uploads

  /**
   * A request fails after `patience` milliseconds without progress (an upload somewhat later), however long it takes as
   * a whole.
   */
  constructor(private readonly patience = 15_000) {
    this.uploads = new Uploads(patience)
  }

  async send(request: HttpEngineRequest): Promise<HttpEngineResponse> {
    const prepared = await this.prepare(request)
    try {
      const { body } = prepared
      return body instanceof Blob || body instanceof Uint8Array
        ? await this.uploads.send(prepared, body)
        : await exchange(prepared, this.patience)
    } catch (error) {
      return this.recover(error)
    }
  }

  private async prepare(request: HttpEngineRequest): Promise<HttpEngineRequest> {
    let prepared = request
    for (const interceptor of this.interceptors) {
      try {
        prepared = (await interceptor.onRequest?.(prepared)) ?? prepared
      } catch (error) {
        throw new HttpEngineError('unknown', prepared, null, error)
      }
    }
    return prepared
  }

  private async recover(error: unknown): Promise<HttpEngineResponse> {
    let present = error
    for (const interceptor of this.interceptors) {
      if (!interceptor.onError || !(present instanceof HttpEngineError)) continue
      try {
        return await interceptor.onError(present)
      } catch (next) {
        present = next
      }
    }
    throw present
  }
}
