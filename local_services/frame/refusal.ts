import type { ContentfulStatusCode } from 'hono/utils/http-status'

/** Thrown to refuse a request. Clients translate the code into a text for the user, or react to the status. */
export class Refusal extends Error {
  constructor(
    readonly code: string,
    readonly status: ContentfulStatusCode = 400,
  ) {
    super(code)
  }
}

/** Returns the record, or refuses the request with status 404 if there is none. */
export function found<T>(record: T | undefined): T {
  if (record === undefined) throw new Refusal('errors.not_found', 404)
  return record
}
