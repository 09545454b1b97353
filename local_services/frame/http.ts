import type { IncomingMessage } from 'node:http'
import { setTimeout as wait } from 'node:timers/promises'
import { RESPONSE_ALREADY_SENT } from '@hono/node-server/utils/response'
import { type Context, Hono } from 'hono'
import { compress } from 'hono/compress'
import { createMiddleware } from 'hono/factory'
import type { Session, Sessions } from '../people/sessions.ts'
import { receiveBytes, sendOver } from './bodies.ts'
import type { Faults } from './faults.ts'
import { FieldError } from './fields.ts'
import type { ReceivedRequests } from './received_requests.ts'
import { Refusal } from './refusal.ts'
import type { Http } from './service.ts'

interface HttpOptions {
  now: () => number
  faults: Faults
  received: ReceivedRequests
  print: (line: string) => void
  /** Whether the services have been closed. Later requests fail, because their changes would be lost. */
  isOver: () => boolean
  /** Called after each request that reached a service. */
  answered: () => void
}

/** Creates the HTTP application to which all services add their routes. It also simulates the ordered faults. */
export function createHttp({ now, faults, received, print, isOver, answered }: HttpOptions): Http {
  const http: Http = new Hono()

  http.use(compress())
  http.use(async (c, next) => {
    const { method, path } = c.req
    const body = await readJson(c)
    c.set('body', body)
    const entry = received.add({ method, path, query: c.req.query(), headers: c.req.header(), body })
    const order = faults.take(method, path)
    if (order?.delay) await wait(order.delay)
    const answer = order?.answer
    if (answer === 'refused') return breakConnection(c.env.incoming)
    if (answer === 'silent') return new Promise<never>(() => undefined)
    const line = { bytesPerSecond: order?.bytesPerSecond, isCut: answer === 'half' }
    if (method === 'PUT' && body === undefined) {
      const bytes = await receiveBytes(c.req.raw, line)
      if (bytes === undefined) return breakConnection(c.env.incoming)
      c.set('bytes', bytes)
    }
    if (isOver()) return breakConnection(c.env.incoming)
    if (answer === undefined || answer === 'lost' || answer === 'cut' || answer === 'half') {
      await next()
      answered()
      c.res = sendOver(line, c.res, () => c.env.incoming.socket.destroySoon())
    } else {
      c.res = answer === 'nonsense' ? c.html('<!doctype html><title>Gateway</title>') : answerOf(answer)
    }
    entry.status = c.res.status
    c.res.headers.set('date', new Date(now()).toUTCString())
    if (answer === 'lost') c.res = breakConnection(c.env.incoming)
    if (answer === 'cut') c.res.headers.set('connection', 'close')
  })

  http.notFound((c) => {
    print(`No local service answers ${c.req.method} ${c.req.path}`)
    return c.json({ code: 'errors.not_found' }, 404)
  })

  http.onError((error, c) => {
    if (error instanceof Refusal) return c.json({ code: error.code }, error.status)
    // The client has aborted the request, for example an upload. That is no error, and nobody reads an answer.
    if (c.env.incoming.readableAborted) return breakConnection(c.env.incoming)
    const request = `${c.req.method} ${c.req.path}`
    if (error instanceof FieldError) {
      print(`${request} refused: ${error.message}`)
      return c.json({ code: 'errors.validation', message: error.message }, 400)
    }
    print(`${request} failed: ${error.stack}`)
    return c.json({ code: 'errors.server' }, 500)
  })

  return http
}

/** Lets only requests with a valid access token pass. */
export function requireSession(sessions: Sessions) {
  return createMiddleware<{ Variables: { session: Session } }>((c, next) => {
    const [scheme, token = ''] = (c.req.header('authorization') ?? '').split(' ')
    const session = scheme === 'Bearer' ? sessions.withToken(token) : undefined
    if (!session) throw new Refusal('security.authentication.session_time_out', 401)
    c.set('session', session)
    return next()
  })
}

/**
 * Makes the request fail with a network error: the headers of this answer contradict each other. Closing the connection
 * would not be enough, because browsers silently repeat a request if a reused connection closes without an answer.
 */
export function breakConnection({ socket }: Pick<IncomingMessage, 'socket'>): Response {
  socket.end('HTTP/1.1 200 OK\r\ncontent-length: 1\r\ncontent-length: 2\r\n\r\n')
  return RESPONSE_ALREADY_SENT
}

function answerOf({ status, body }: { status: number; body?: unknown }): Response {
  return body === undefined ? new Response(null, { status }) : Response.json(body, { status })
}

/** Returns undefined if the body is not JSON, or has another content type. */
async function readJson(c: Context): Promise<unknown> {
  if (!c.req.header('content-type')?.startsWith('application/json')) return undefined
  const text = await c.req.text()
  try {
    return JSON.parse(text)
  } catch {
    return undefined
  }
}
