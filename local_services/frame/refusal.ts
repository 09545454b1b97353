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
