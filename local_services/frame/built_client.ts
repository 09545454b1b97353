import { serveStatic } from '@hono/node-server/serve-static'
import { Hono } from 'hono'
import { compress } from 'hono/compress'

/** Serves the production build as its host has to. */
export function createBuiltClient(folder: string): Hono {
  const http = new Hono()
  http.use(compress())
  http.use(async (c, next) => {
    await next()
    // The page itself says what it may load and run, but browsers take this only from its host.
    c.header('content-security-policy', "frame-ancestors 'none'")
    c.header('x-content-type-options', 'nosniff')
    // The next build must be seen at once, also by a browser that knows this port from another program.
    c.header('cache-control', 'no-store')
  })
  http.use(serveStatic({ root: folder }))
  return http
}
