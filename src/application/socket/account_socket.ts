import { hasExpired } from '@/application/account/access_token'
import type { AuthStateManager, SessionCheck } from '@/application/account/auth_state_manager'
import type { TokenRefreshResult, TokenRefreshService } from '@/application/account/token_refresh_service'
import type { SecureTimeService } from '@/application/device/secure_time_service'
import { AccountContext } from '@/core/context/account_context'
import type { Guard } from '@/core/errors/guard'
import { NetworkException } from '@/core/exceptions/server_exception'
import { whileCurrent } from '@/platform/promises/while_current'
import type { EventGateController } from './event_gate'
import { PendingSeenSession } from './pending_seen_session'
import { type SocketRecoveryAttempt, SocketRecoveryController } from './socket_recovery_controller'
import type { SocketSessionManager } from './socket_session_manager'
import type { SocketConnectionState, UserSocketConnection } from './user_socket_connection'
import type { UserSocketSession } from './user_socket_session'

export interface AccountSocketServices {
  readonly accounts: AuthStateManager
  readonly tokenRefresh: TokenRefreshService
  readonly sessions: SocketSessionManager
  readonly gate: EventGateController
  readonly time: Pick<SecureTimeService, 'now'>
  readonly guard: Guard
  readonly createConnection: (session: PendingSeenSession) => UserSocketConnection
}

/** Keeps one account connected, with a token that the service accepts. Must be created in the account's context. */
export class AccountSocket {
  readonly recovery = new SocketRecoveryController({
    connect: (attempt) => AccountContext.run(this.accountId, () => this.connect(attempt)),
    close: () => this.session.bind(null),
    report: (state) => AccountContext.run(this.accountId, () => this.services.gate.updateState(state)),
    onError: (error) => this.services.guard.capture(error, 'Socket.recovery'),
  })
  private readonly session: UserSocketSession
  /** The latest exchange of a token that the service has refused; null before the first one. */
  private renewal: Promise<void> | null = null
  /** Browsers hide why a socket did not open. True if it may be the token, which the next attempt then exchanges. */
  private isTokenDoubtful = false
  private connection: UserSocketConnection | null = null

  constructor(
    private readonly accountId: string,
    private readonly isSignedIn: SessionCheck,
    private readonly services: AccountSocketServices,
  ) {
    this.session = services.sessions.getOrCreateSession()
  }

  /** As `start` of `recovery`, but keeps a connection that is in use and alive. */
  reconnect(): void {
    if (!this.recovery.isReady || this.connection?.isSilent) void this.recovery.start()
  }

  private async connect(attempt: SocketRecoveryAttempt): Promise<void> {
    const still = whileCurrent(() => attempt.isValid && this.isSignedIn())
    const token = await still(this.usableToken())
    const connection = this.services.createConnection(new PendingSeenSession(this.accountId, this.isSignedIn))
    this.connection = connection
    this.isTokenDoubtful = attempt.run === 1
    this.session.bind(connection)
    connection.connectionStateStream.subscribe((state) => this.onState(state, attempt, token))
    try {
      await still(connection.connect(token))
    } catch (error) {
      // If the token is being exchanged, waits for the new one, which the next attempt needs.
      await this.renewal
      throw error
    }
  }

  private onState(state: SocketConnectionState, attempt: SocketRecoveryAttempt, token: string): void {
    switch (state) {
      case 'connected':
        this.isTokenDoubtful = false
        break
      case 'unauthorized':
        this.isTokenDoubtful = false
        this.services.gate.updateState('connecting')
        this.renewal = this.services.guard.runBoundary(async () => {
          await this.renew(token)
          if (attempt.isValid) this.recovery.failed()
        }, 'Socket.refresh')
        break
      case 'forbidden':
        this.recovery.stop({ forbidden: true })
        break
      case 'error':
      case 'disconnected':
        this.recovery.failed()
    }
  }

  private async usableToken(): Promise<string> {
    const { accounts, time } = this.services
    const stored = await accounts.getAccessTokenFor(this.accountId)
    if (stored === null) throw new Error('No token for socket recovery.')
    const isOver = hasExpired(stored, time.now())
    if (!isOver && !this.isTokenDoubtful) return stored
    this.isTokenDoubtful = false
    const result = await this.renew(stored)
    if (isOver && result === 'temporaryFailure') throw new NetworkException('token_refresh_unavailable')
    return (await accounts.getAccessTokenFor(this.accountId)) ?? stored
  }

  /** Exchanges the token for a new one, and signs the account out if the service has ended its sign-in. */
  private async renew(token: string): Promise<TokenRefreshResult> {
    const { accounts, tokenRefresh } = this.services
    // Another request may have exchanged the token already.
    if ((await accounts.getAccessTokenFor(this.accountId)) !== token) return 'refreshed'
    const result = await tokenRefresh.refreshToken(this.accountId)
    if (result === 'rejected') await accounts.logoutAccountIfCurrent(this.accountId, token)
    return result
  }
}
