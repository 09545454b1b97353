import { anyText, type JsonReader, parseJson } from '@/core/json/json_reader'

export class HttpResponse {
  constructor(
    readonly statusCode: number,
    /** Decoded JSON, a text, or null for no body. */
    readonly data: unknown,
  ) {}

  /** Reads the body as JSON. */
  read<T>(reader: JsonReader<T>): T {
    // The data is still a text if a service has sent JSON under another content type.
    return typeof this.data === 'string'
      ? parseJson(this.data, reader, 'Response')
      : reader(this.data, 'Response')
  }

  /** The body as a text, for answers that consist of a single value. Empty if there is no body. */
  get text(): string {
    return this.data === null ? '' : anyText(this.data)
  }
}
