import { createHash, createHmac, randomBytes, randomUUID, timingSafeEqual } from 'node:crypto'
import { Refusal } from '../frame/refusal.ts'
import type { State } from '../frame/state.ts'

/** The device as the client describes it when it signs in. */
export interface ClientDevice {
  installationId: string
  clientApp: string
  platform: string
  deviceName: string
  osVersion: string
}

/** One device on which an account is signed in. */
export interface Session {
  readonly id: string
  readonly userId: string
  readonly device: ClientDevice | null
  /** Changes with every sign-in on the same device. */
  loginId: string
  lastLoginAt: number
  /** Access tokens of an earlier generation are invalid, even if they have not expired. */
  generation: number
  refreshTokenHash: string
  /** Hash of the previous refresh token, which is accepted until the client uses a newer access token; then absent. */
  exchangedTokenHash?: string
}

export interface Tokens {
  accessToken: string
  refreshToken: string
}

interface Claims {
  sub: string
  sid: string
  session: string
  generation: number
  /** Hash of the refresh token that was issued together with the access token. */
  refresh: string
  exp: number
}

export class Sessions {
  private readonly sessions: Map<string, Session>
  private readonly key: Buffer

  constructor(
    state: State,
    private readonly now: () => number,
    private readonly accessTokenSeconds: number,
  ) {
    this.sessions = state.table('sessions')
    const keys = state.table('token_key', [['key', randomBytes(32).toString('hex')]])
    this.key = Buffer.from(keys.get('key') ?? '', 'hex')
  }

  signIn(userId: string, device: ClientDevice | null): Tokens {
    const known = this.of(userId).find(
      (session) => device !== null && session.device?.installationId === device.installationId,
    )
    const session: Session = {
      id: known?.id ?? randomUUID(),
      userId,
      device,
      loginId: randomUUID(),
      lastLoginAt: this.now(),
      generation: 0,
      refreshTokenHash: '',
    }
    this.sessions.set(session.id, session)
    return this.issue(session, randomBytes(24))
  }

  /**
   * A refresh token is accepted until the client uses the access token that it got for it, because the answer can get
   * lost, or the application can end before it has stored the new tokens. The same refresh token always gives the same
   * next one, so that a late request does not invalidate an earlier answer.
   */
  refresh(refreshToken: string): Tokens {
    const session = this.sessions.get(refreshToken.split('.')[0] ?? '')
    const given = hash(refreshToken)
    if (!session || (given !== session.refreshTokenHash && given !== session.exchangedTokenHash)) {
      throw new Refusal('security.authentication.session_time_out', 401)
    }
    session.exchangedTokenHash = given
    return this.issue(session, this.sign(refreshToken))
  }

  /** Returns the session of an access token that is still valid. */
  withToken(accessToken: string): Session | undefined {
    const claims = this.read(accessToken)
    if (!claims || claims.exp * 1000 <= this.now()) return undefined
    const session = this.sessions.get(claims.session)
    const isCurrent = session?.loginId === claims.sid && session.generation === claims.generation
    if (!isCurrent) return undefined
    if (claims.refresh === session.refreshTokenHash) session.exchangedTokenHash = undefined
    return session
  }

  /** The devices of an account, latest sign-in first. */
  of(userId: string): Session[] {
    return [...this.sessions.values()]
      .filter((session) => session.userId === userId)
      .sort((a, b) => b.lastLoginAt - a.lastLoginAt)
  }

  end(session: Session) {
    this.sessions.delete(session.id)
  }

  endAll(userId: string) {
    for (const session of this.of(userId)) this.end(session)
  }

  /** Makes all earlier access tokens invalid. The client gets new ones for its refresh token. */
  expireTokens(userId: string) {
    for (const session of this.of(userId)) session.generation += 1
  }

  private issue(session: Session, secret: Buffer): Tokens {
    const refreshToken = `${session.id}.${secret.toString('base64url')}`
    session.refreshTokenHash = hash(refreshToken)
    const claims: Claims = {
      sub: session.userId,
      sid: session.loginId,
      session: session.id,
      generation: session.generation,
      refresh: session.refreshTokenHash,
      exp: Math.floor(this.now() / 1000) + this.accessTokenSeconds,
    }
    const signed = `${encode({ alg: 'HS256', typ: 'JWT' })}.${encode(claims)}`
    return { accessToken: `${signed}.${this.sign(signed).toString('base64url')}`, refreshToken }
  }

  private read(accessToken: string): Claims | undefined {
    const [header, body, signature] = accessToken.split('.')
    if (body === undefined || signature === undefined) return undefined
    const given = Buffer.from(signature, 'base64url')
    const right = this.sign(`${header}.${body}`)
    if (given.length !== right.length || !timingSafeEqual(given, right)) return undefined
    return JSON.parse(Buffer.from(body, 'base64url').toString())
  }

  private sign(text: string): Buffer {
    return createHmac('sha256', this.key).update(text).digest()
  }
}

const encode = (value: object) => Buffer.from(JSON.stringify(value)).toString('base64url')

const hash = (text: string) => createHash('sha256').update(text).digest('hex')
