import { anyText, type JsonReader, parseJson } from '@/core/json/json_reader'

export class HttpResponse {
  constructor(
    readonly statusCode: number,
    /** Decoded JSON, a text, or null for no body. */
    readonly data: unknown,
  ) {}

  /** The body as JSON. */
  read<T>(reader: JsonReader<T>): T {
    // A service may send JSON under another content type.
    return typeof this.data === 'string'
      ? parseJson(this.data, reader, 'Response')
      : reader(this.data, 'Response')
  }

  /** The body as a text, for answers that are no more than that; empty without one. */
  get text(): string {
    return this.data === null ? '' : anyText(this.data)
  }
}
