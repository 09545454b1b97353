import { serveStatic } from '@hono/node-server/serve-static'
import { Hono } from 'hono'
import { compress } from 'hono/compress'

/** Serves the production build much as a web host has to: compressed, and with security headers. */
export function createBuiltClient(folder: string): Hono {
  const http = new Hono()
  http.use(compress())
  http.use(async (c, next) => {
    await next()
    // The page has a content security policy of its own, but browsers accept `frame-ancestors` only as a header.
    c.header('content-security-policy', "frame-ancestors 'none'")
    c.header('x-content-type-options', 'nosniff')
    // Nothing is cached, so that browsers load the next build on this port at once, whichever program serves it.
    c.header('cache-control', 'no-store')
  })
  http.use(serveStatic({ root: folder }))
  return http
}
