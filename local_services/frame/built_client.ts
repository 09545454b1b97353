import { serveStatic } from '@hono/node-server/serve-static'
import { Hono } from 'hono'

/** As strict as the client allows; WebAssembly runs the database, and the view library writes style elements. */
const contentSecurityPolicy = [
  "default-src 'self'",
  "script-src 'self' 'wasm-unsafe-eval'",
  "style-src 'self' 'unsafe-inline'",
  "img-src 'self' blob: data:",
  "media-src 'self' blob:",
  "font-src 'self' data:",
  "worker-src 'self' blob:",
  "object-src 'none'",
  "base-uri 'none'",
  "form-action 'none'",
  "frame-ancestors 'none'",
].join('; ')

/** Serves the production build as its host has to. */
export function createBuiltClient(folder: string): Hono {
  const http = new Hono()
  http.use(async (c, next) => {
    await next()
    c.header('content-security-policy', contentSecurityPolicy)
    c.header('x-content-type-options', 'nosniff')
    // The next build must be seen at once, also by a browser that knows this port from another program.
    c.header('cache-control', 'no-store')
  })
  http.use(serveStatic({ root: folder }))
  return http
}
