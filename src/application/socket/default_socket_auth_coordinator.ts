import { filter } from 'rxjs'
import { AccountContext } from '@/core/context/account_context'
import type { NetworkAvailability } from '@/domain/device/network_availability'
import { afterPause } from '@/platform/streams/after_pause'
import { AccountSocket, type AccountSocketServices } from './account_socket'
import { SocketAuthCoordinator, type SocketService } from './socket_auth_coordinator'

/** In milliseconds, before a reconnection. A network that has just come back is often lost again a moment later. */
const networkSettles = 1_500

export class DefaultSocketAuthCoordinator extends SocketAuthCoordinator {
  private readonly sockets = new Map<string, AccountSocket>()

  constructor(
    private readonly services: AccountSocketServices,
    private readonly network: NetworkAvailability,
    /** In the order in which they attach to an account's socket. */
    private readonly socketServices: () => readonly SocketService[],
  ) {
    super()
  }

  /** Begins to connect every account that comes on screen, and to keep it connected. */
  start(): void {
    this.services.accounts.authStateStream.subscribe(() => this.connectCurrentAccount())
    this.connectCurrentAccount()
    const network = this.network.onConnectivityChanged
    network
      .pipe(filter((isOnline) => !isOnline))
      .subscribe(() => this.each((socket) => socket.recovery.stop()))
    network
      .pipe(
        afterPause(networkSettles),
        filter((isOnline) => isOnline),
      )
      .subscribe(() => this.reconnectDisconnected())
  }

  async forceReconnect(accountId: string): Promise<void> {
    const socket = this.sockets.get(accountId)
    if (socket && this.network.isAvailable) await AccountContext.run(accountId, () => socket.recovery.start())
  }

  reconnectDisconnected(): void {
    if (this.network.isAvailable) this.each((socket) => socket.reconnect())
  }

  retireAccount(accountId: string): void {
    const socket = this.sockets.get(accountId)
    if (!socket) return
    this.sockets.delete(accountId)
    AccountContext.run(accountId, () => {
      this.tellServices('detach')
      socket.recovery.dispose()
      this.services.sessions.removeSession()
      this.services.gate.updateState('closed')
    })
  }

  connectionReady(): void {
    this.sockets.get(AccountContext.currentId)?.recovery.ready()
  }

  connectionFailed(): void {
    this.sockets.get(AccountContext.currentId)?.recovery.failed()
  }

  private connectCurrentAccount(): void {
    const { accounts } = this.services
    const accountId = accounts.currentUserId
    if (accountId === null || this.sockets.has(accountId)) return
    const isSignedIn = accounts.captureSession(accountId)
    // The account is signing out, or in again.
    if (!isSignedIn) return
    AccountContext.run(accountId, () => {
      const socket = new AccountSocket(accountId, isSignedIn, this.services)
      this.sockets.set(accountId, socket)
      this.tellServices('attach')
      if (this.network.isAvailable) void socket.recovery.start()
    })
  }

  private each(action: (socket: AccountSocket) => void): void {
    for (const [accountId, socket] of this.sockets) AccountContext.run(accountId, () => action(socket))
  }

  /** Attaches or detaches all services. One that fails does not stop the others. */
  private tellServices(change: keyof SocketService): void {
    const services = this.socketServices()
    for (const service of change === 'attach' ? services : services.toReversed()) {
      void this.services.guard.runBoundary(async () => service[change](), `Socket.${change}`)
    }
  }
}
