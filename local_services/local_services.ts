import type { IncomingMessage, ServerResponse } from 'node:http'
import type { Duplex } from 'node:stream'
import { getRequestListener } from '@hono/node-server'
import type { Hono } from 'hono'
import { basePaths, controlPath, isBelow, socketPath } from './frame/base_paths.ts'
import { createBuiltClient } from './frame/built_client.ts'
import { ChatSocket } from './frame/chat_socket.ts'
import { createControl } from './frame/control.ts'
import { Faults } from './frame/faults.ts'
import { FieldError } from './frame/fields.ts'
import { createHttp, requireSession } from './frame/http.ts'
import { ReceivedRequests } from './frame/received_requests.ts'
import type { Frame } from './frame/service.ts'
import { State } from './frame/state.ts'
import { Accounts } from './people/accounts.ts'
import { Challenges } from './people/challenges.ts'
import { Residents } from './people/residents.ts'
import { Sessions } from './people/sessions.ts'
import { services } from './services.ts'

export interface LocalServicesOptions {
  /** Where the state is kept for the next start; absent, it ends with the program. */
  stateFolder?: string
  /** The production build, served on all other paths. */
  clientFolder?: string
  /** How long an access token works; short enough to see it expire in one sitting. */
  accessTokenSeconds?: number
  now?: () => number
  print?: (line: string) => void
}

/** All back-end services in one program, for any web server to mount. */
export class LocalServices {
  readonly faults = new Faults()
  readonly received = new ReceivedRequests()
  /** The people who live here and answer. */
  readonly residents: Residents
  /** Answers a request that `handles` claims. */
  readonly listener: (request: IncomingMessage, response: ServerResponse) => Promise<void>
  private readonly state: State
  private readonly sessions: Sessions
  private readonly challenges: Challenges
  private readonly socket: ChatSocket
  private readonly client: Hono | undefined

  constructor({
    stateFolder,
    clientFolder,
    accessTokenSeconds = 300,
    now = Date.now,
    print = console.log,
  }: LocalServicesOptions = {}) {
    const { faults, received } = this
    const state = new State(stateFolder)
    const sessions = new Sessions(state, now, accessTokenSeconds)
    const challenges = new Challenges(state, now, print)
    const socket = new ChatSocket({ faults, received, sessions, state, now, print })
    const http = createHttp({
      faults,
      received,
      print,
      answered: () => {
        socket.checkTokens()
        state.saveSoon()
      },
    })
    const frame: Frame = {
      accounts: new Accounts(state, now),
      challenges,
      sessions,
      signedIn: requireSession(sessions),
      socket,
      state,
      now,
      print,
    }
    for (const { path, start } of services) start(http.basePath(path), frame)

    this.residents = new Residents(frame)
    const control = createControl(this)
    this.client = clientFolder === undefined ? undefined : createBuiltClient(clientFolder)
    this.listener = getRequestListener((request, env) => {
      const { pathname } = new URL(request.url)
      if (isBelow(pathname, controlPath)) return control.fetch(request, env)
      return (isService(pathname) ? http : (this.client ?? http)).fetch(request, env)
    })
    this.state = state
    this.sessions = sessions
    this.challenges = challenges
    this.socket = socket
  }

  /** Whether a request belongs here and not to the server that mounts the services. */
  handles(request: IncomingMessage): boolean {
    const path = pathOf(request)
    return this.client !== undefined || isService(path) || isBelow(path, controlPath)
  }

  /** Takes over the client's socket; upgrades for other programs are left alone. */
  upgrade(request: IncomingMessage, socket: Duplex, head: Buffer) {
    const path = pathOf(request)
    if (path === socketPath || isBelow(path, socketPath)) this.socket.upgrade(request, socket, head)
  }

  /** The one-time code last sent to a mobile number or an e-mail address. */
  lastCode(address: string): number {
    const code = this.challenges.lastCode(address)
    if (code === undefined) throw new FieldError(`No code waits for ${address}`)
    return code
  }

  /** The access tokens of this user stop working at once; the refresh tokens stay good. */
  expireTokens(userId: string) {
    this.sessions.expireTokens(userId)
    this.socket.checkTokens()
  }

  close() {
    this.residents.close()
    this.socket.close()
    this.state.save()
  }
}

const pathOf = (request: IncomingMessage) => new URL(request.url ?? '/', 'http://localhost').pathname

const isService = (path: string) => basePaths.some((base) => isBelow(path, base))
