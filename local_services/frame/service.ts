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
  /** The body of a PUT request, if it is not JSON. */
  bytes: Uint8Array<ArrayBuffer>
}

/** A piece of the back end: it adds its routes and socket events when the program starts. */
export interface Service {
  /** The prefix of all its routes. */
  readonly path: BasePath
  start(http: Http, frame: Frame): void
}

/** How many pushes of each kind an account may make in 10 seconds. */
export interface Quotas {
  send: number
  receipts: number
  sync: number
}

/** What all services share. Each gets it when it starts. */
export interface Frame {
  readonly socket: ChatSocket
  readonly outbox: PushOutbox
  readonly state: State
  readonly bytes: StoredBytes
  readonly accounts: Accounts
  readonly sessions: Sessions
  readonly challenges: Challenges
  /** Middleware for routes that need an account: checks the access token, and sets `c.var.session` for the handler. */
  readonly signedIn: MiddlewareHandler<{ Variables: { session: Session } }>
  /** Returns the origin of signed file URLs: that of the request, or another one if files have a host of their own. */
  fileOrigin(c: Context): string
  /** How much clients may push. Tests can change it. */
  readonly quotas: Quotas
  /** Returns the time in milliseconds since the epoch. Tests can move it. */
  now(): number
  /** Prints a line in the terminal, unless a test collects the lines. */
  print(line: string): void
}

/**
 * Returns the JSON body, or refuses the request if the reader does not accept it. The body is read before the handler
 * runs. So no other request is handled while a handler without `await` runs.
 */
export function readBody<T>(c: Context, reader: Reader<T>): T {
  const body: unknown = c.get('body')
  if (body === undefined) throw new FieldError('the body must be JSON, sent as application/json')
  return reader(body, 'body')
}

export function readQuery<T>(c: Context, reader: Reader<T>): T {
  return reader(c.req.query(), 'query')
}
