/*
 * Turns HTTP requests below `controlPath` into calls on the running services. Most input first
 * passes the strict readers defined here, and only then reaches the services; commands for
 * residents go to `obey` as they are. Commands without a result answer 204, the others answer
 * JSON, and input that a reader refuses ends in `onError` as a 400.
 */
import { Hono } from 'hono'
import { obey } from '../people/resident_orders.ts'
import type { Residents } from '../people/residents.ts'
import type { Translations } from '../services/chat/system_messages.ts'
import { controlPath } from './base_paths.ts'
import { PushRefusal } from './chat_socket.ts'
import type { FaultOrder, Faults } from './faults.ts'
import { FieldError, fields, number, oneOf, optional, type Reader, text, whole } from './fields.ts'
import type { ReceivedRequests } from './received_requests.ts'
import { type Quotas, readQuery } from './service.ts'

interface Controlled {
  readonly faults: Faults
  readonly received: ReceivedRequests
  readonly residents: Residents
  lastCode(address: string): number
  expireTokens(userId: string): void
  readonly quotas: Quotas
  restart(options: { downFor?: number }): Promise<void>
  tell(userId: string, translations: Translations): void
}

/**
 * An object needs a whole `status`, while its `body` may be anything or absent: { status: 503 } is
 * accepted. Null also counts as an object here, and `fields` then refuses it.
 */
const answer: Reader<FaultOrder['answer']> = (value, name) =>
  typeof value === 'object'
    ? fields({ status: whole, body: (body) => body })(value, name)
    : optional(oneOf('refused', 'lost', 'cut', 'half', 'silent', 'nonsense'))(value, name)

const faultOrder = fields({
  method: text,
  path: text,
  times: optional(whole),
  delay: optional(number),
  bytesPerSecond: optional(number),
  answer,
})

const wording = fields({ title: text, body: text })
const translations = fields({ fa: wording, en: wording })
/**
 * All three numbers are required, so a request cannot change just one of them.
 */
const quotas = fields({ send: whole, receipts: whole, sync: whole })

/** Controls `LocalServices` over HTTP, for trying things by hand. */
export function createControl(services: Controlled): Hono {
  const http = new Hono().basePath(controlPath)

  http.post('/faults', async (c) => {
    // `order` itself throws a `FieldError` for a path that belongs to no service, so a misspelt
    // path also gives 400.
    services.faults.order(faultOrder(await c.req.json(), 'body'))
    return c.body(null, 204)
  })
  http.delete('/faults', (c) => {
    services.faults.clear()
    return c.body(null, 204)
  })
  http.get('/received', (c) => {
    const { method, path } = readQuery(c, fields({ method: text, path: text }))
    return c.json(services.received.find(method, path))
  })
  http.get('/codes/:address', (c) => c.json(services.lastCode(c.req.param('address'))))
  http.post('/people/:userId/expire-tokens', (c) => {
    services.expireTokens(c.req.param('userId'))
    return c.body(null, 204)
  })

  http.post('/people/:userId/tell', async (c) => {
    services.tell(c.req.param('userId'), translations(await c.req.json(), 'body'))
    return c.body(null, 204)
  })
  http.put('/quotas', async (c) => {
    // Changes the existing object in place, so code that holds a reference to it sees the new
    // numbers.
    Object.assign(services.quotas, quotas(await c.req.json(), 'body'))
    return c.body(null, 204)
  })
  http.post('/restart', async (c) => {
    // The body must be a JSON object, but {} is enough. The answer waits until the restart has
    // finished.
    await services.restart(fields({ downFor: optional(number) })(await c.req.json(), 'body'))
    return c.body(null, 204)
  })

  http.get('/residents/read', (c) => c.json(services.residents.read))
  // JSON has no undefined, so a command without a result answers null.
  http.post('/residents', async (c) => c.json(obey(services.residents, await c.req.json()) ?? null))

  http.onError((error, c) => {
    if (error instanceof FieldError || error instanceof PushRefusal) return c.text(error.message, 400)
    throw error
  })
  return http
}
