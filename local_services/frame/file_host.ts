import { cors } from 'hono/cors'

/** Stands before signed addresses. On a host of their own, browsers let pages use them only as far as this says. */
export const openToPages = cors({
  origin: '*',
  allowMethods: ['GET', 'PUT'],
  allowHeaders: ['content-type', 'range', 'file_access_token', 'x-amz-server-side-encryption'],
  exposeHeaders: ['content-encoding', 'content-range'],
})
