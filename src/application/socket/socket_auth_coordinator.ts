/** Keeps every account connected that has been on screen, until it signs out. */
export abstract class SocketAuthCoordinator {
  /** Tries again at once, also when the client does so seldom; not for an account that the service has shut out. */
  abstract forceReconnect(accountId: string): Promise<void>
  /** The device is back in sight or online: everything that is not connected tries again. */
  abstract reconnectDisconnected(): void
  /** The account signs out, or in anew: ends all that lives on its socket. */
  abstract retireAccount(accountId: string): void

  // Told by the first synchronisation of a connection, in the context of its account.

  abstract connectionReady(): void
  abstract connectionFailed(): void
}

/**
 * A service that works on the sockets of accounts. Both are called in the account's context: `attach` before its
 * first connection, `detach` when it signs out. In between, connections come and go.
 */
export interface SocketService {
  attach(): void
  detach(): void
}
