import type { HttpBindings } from '@hono/node-server'
import type { Context, Hono, MiddlewareHandler } from 'hono'
import type { Accounts } from '../people/accounts.ts'
import type { Challenges } from '../people/challenges.ts'
import type { Session, Sessions } from '../people/sessions.ts'
import type { BasePath } from './base_paths.ts'
import type { ChatSocket } from './chat_socket.ts'
import { FieldError, type Reader } from './fields.ts'
import type { PushOutbox } from './push_outbox.ts'
import type { State } from './state.ts'
import type { StoredBytes } from './stored_bytes.ts'

export type Http = Hono<{ Bindings: HttpBindings; Variables: Received }>

interface Received {
  body: unknown
  /** What is uploaded with PUT and is no JSON. */
  bytes: Uint8Array<ArrayBuffer>
}

/** A piece of the back end: it adds its routes and socket events when the program starts. */
export interface Service {
  /** Its routes are relative to this path. */
  readonly path: BasePath
  start(http: Http, frame: Frame): void
}

/** How many pushes of a kind an account may make in one period. */
export interface Quotas {
  send: number
  receipts: number
  sync: number
}

/** What every service finds ready. */
export interface Frame {
  readonly socket: ChatSocket
  readonly outbox: PushOutbox
  readonly state: State
  readonly bytes: StoredBytes
  readonly accounts: Accounts
  readonly sessions: Sessions
  readonly challenges: Challenges
  /** Stands before the handler of every route that needs an account; the handler then has `c.var.session`. */
  readonly signedIn: MiddlewareHandler<{ Variables: { session: Session } }>
  /** Where the signed addresses of files lead: to the host that was asked, or to one that files have for themselves. */
  fileOrigin(c: Context): string
  /** How much clients may push; tests change it. */
  readonly quotas: Quotas
  /** Milliseconds since the epoch; tests move it. */
  now(): number
  /** One line in the terminal. */
  print(line: string): void
}

/**
 * The JSON body, refused unless the reader finds exactly what it wants. It was read before the handler ran: a
 * handler without a wait does its work whole, before the next request begins.
 */
export function readBody<T>(c: Context, reader: Reader<T>): T {
  const body: unknown = c.get('body')
  if (body === undefined) throw new FieldError('the body must be JSON, sent as application/json')
  return reader(body, 'body')
}

export function readQuery<T>(c: Context, reader: Reader<T>): T {
  return reader(c.req.query(), 'query')
}
