import { cors } from 'hono/cors'

/**
 * The CORS headers of the URLs for uploads and downloads. They are needed if files have a host of their own, as at an
 * object store.
 */
export const openToPages = cors({
  origin: '*',
  allowMethods: ['GET', 'PUT'],
  allowHeaders: ['content-type', 'range', 'file_access_token', 'x-amz-server-side-encryption'],
  exposeHeaders: ['content-encoding', 'content-range'],
})
