import type { IncomingMessage, ServerResponse } from 'node:http'
import { join } from 'node:path'
import type { Duplex } from 'node:stream'
import { setTimeout as wait } from 'node:timers/promises'
import { getRequestListener } from '@hono/node-server'
import type { Hono } from 'hono'
import { basePaths, controlPath, isBelow, socketPath } from './frame/base_paths.ts'
import { createBuiltClient } from './frame/built_client.ts'
import { ChatSocket } from './frame/chat_socket.ts'
import { createControl } from './frame/control.ts'
import { Faults } from './frame/faults.ts'
import { FieldError } from './frame/fields.ts'
import { breakConnection, createHttp, requireSession } from './frame/http.ts'
import { PushOutbox } from './frame/push_outbox.ts'
import { ReceivedRequests } from './frame/received_requests.ts'
import type { Frame } from './frame/service.ts'
import type { Payload } from './frame/socket_frame.ts'
import { State } from './frame/state.ts'
import { StoredBytes } from './frame/stored_bytes.ts'
import { Accounts } from './people/accounts.ts'
import { Challenges } from './people/challenges.ts'
import { Residents } from './people/residents.ts'
import { Sessions } from './people/sessions.ts'
import { Training } from './people/training.ts'
import { usualQuotas } from './services/chat/quotas.ts'
import { type Translations, tellUser } from './services/chat/system_messages.ts'
import { services } from './services.ts'

export interface LocalServicesOptions {
  /** The folder in which the state is stored for the next start. If absent, the state is lost when the program ends. */
  stateFolder?: string
  /** The folder of the production build, which is served on all other paths. */
  clientFolder?: string
  /** A separate origin for uploads and downloads, as with an object store. If absent, they use that of the services. */
  fileOrigin?: string
  /** How long an access token is valid: 300 by default, short enough to see tokens expire while trying things out. */
  accessTokenSeconds?: number
  now?: () => number
  print?: (line: string) => void
}

/** All back-end services in one program, which any web server can mount. */
export class LocalServices {
  readonly faults = new Faults()
  readonly received = new ReceivedRequests()
  /** The push messages that the services have sent to phones. */
  readonly outbox = new PushOutbox()
  readonly quotas = { ...usualQuotas }
  /** Answers a request for which `handles` returns true. */
  readonly listener: (request: IncomingMessage, response: ServerResponse) => Promise<void>
  private readonly client: Hono | undefined
  private readonly bytes: StoredBytes
  /** The running services. A restart replaces them. */
  private program: ReturnType<LocalServices['start']>
  private isDown = false

  constructor(private readonly options: LocalServicesOptions = {}) {
    const { clientFolder, stateFolder } = options
    this.client = clientFolder === undefined ? undefined : createBuiltClient(clientFolder)
    this.bytes = new StoredBytes(stateFolder && join(stateFolder, 'files'))
    this.program = this.start(new State(stateFolder))
    const control = createControl(this)
    this.listener = getRequestListener((request, env) => {
      const { pathname } = new URL(request.url)
      if (isBelow(pathname, controlPath)) return control.fetch(request, env)
      if (!isService(pathname) && this.client) return this.client.fetch(request, env)
      return this.isDown ? breakConnection(env.incoming) : this.program.http.fetch(request, env)
    })
  }

  /** The simulated people, who answer messages. */
  get residents(): Residents {
    return this.program.residents
  }

  /** The training data of the first people, to which tests and benchmarks can add more. */
  get training(): Training {
    return this.program.training
  }

  /** Whether a request is for the local services, and not for the server that mounts them. */
  handles(request: IncomingMessage): boolean {
    const path = pathOf(request)
    return this.client !== undefined || isService(path) || isBelow(path, controlPath)
  }

  /** Accepts the client's WebSocket. Upgrades on other paths are ignored, because they are for other programs. */
  upgrade(request: IncomingMessage, socket: Duplex, head: Buffer) {
    const path = pathOf(request)
    if (path !== socketPath && !isBelow(path, socketPath)) return
    if (this.isDown) socket.destroy()
    else this.program.socket.upgrade(request, socket, head)
  }

  /** The newest valid one-time code for a mobile number or an e-mail address. */
  lastCode(address: string): number {
    const code = this.program.challenges.lastCode(address)
    if (code === undefined) throw new FieldError(`No code waits for ${address}`)
    return code
  }

  /** Makes the access tokens of this user invalid at once. The refresh tokens stay valid. */
  expireTokens(userId: string) {
    this.program.sessions.expireTokens(userId)
    this.program.socket.checkTokens()
  }

  /** Sends a system message to one user, in both languages. */
  tell(userId: string, translations: Translations) {
    tellUser(this.program, userId, { translations })
  }

  /** Sends any event to all connected devices of a user, even one that the services would never send. */
  send(userId: string, event: string, payload: Payload) {
    this.program.socket.send(userId, event, payload)
  }

  /** Restarts the services with their stored state. For `downFor` milliseconds, nobody is served. */
  async restart({ downFor = 0 }: { downFor?: number } = {}) {
    this.isDown = true
    const { moment } = this.residents
    const stored = this.close()
    await wait(downFor)
    this.program = this.start(new State(this.options.stateFolder, stored), moment)
    this.isDown = false
  }

  /** Ends the services, and returns their stored state. */
  close(): string {
    this.program.residents.close()
    this.program.socket.close()
    return this.program.state.close()
  }

  private start(state: State, moment?: number) {
    const { accessTokenSeconds = 300, now = Date.now, print = console.log } = this.options
    const { faults, received, outbox, quotas } = this
    const sessions = new Sessions(state, now, accessTokenSeconds)
    const challenges = new Challenges(state, now, print)
    const socket = new ChatSocket({ faults, received, sessions, state, now, print })
    const http = createHttp({
      now,
      faults,
      received,
      print,
      isOver: () => state.isClosed,
      answered: () => {
        socket.checkTokens()
        state.saveSoon()
      },
    })
    const frame: Frame = {
      accounts: new Accounts(state, now),
      challenges,
      outbox,
      quotas,
      sessions,
      signedIn: requireSession(sessions),
      socket,
      state,
      bytes: this.bytes,
      fileOrigin: (c) => this.options.fileOrigin ?? new URL(c.req.url).origin,
      now,
      print,
    }
    for (const { path, start } of services) start(http.basePath(path), frame)
    return { ...frame, http, residents: new Residents(frame, moment), training: new Training(frame) }
  }
}

const pathOf = (request: IncomingMessage) => new URL(request.url ?? '/', 'http://localhost').pathname

const isService = (path: string) => basePaths.some((base) => isBelow(path, base))
