import type { ContentfulStatusCode } from 'hono/utils/http-status'

/** An answer that says no: clients turn its code into a text for the user, or react to its status. */
export class Refusal extends Error {
  constructor(
    readonly code: string,
    readonly status: ContentfulStatusCode = 400,
  ) {
    super(code)
  }
}

/** The record, if there is one. */
export function found<T>(record: T | undefined): T {
  if (record === undefined) throw new Refusal('errors.not_found', 404)
  return record
}
