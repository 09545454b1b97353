/** Keeps every account connected that has been on screen, until it signs out. */
export abstract class SocketAuthCoordinator {
  /**
   * Connects again at once, unless the client is connecting already or about to retry within seconds. Does nothing
   * while the device is offline, or if the service refuses the account.
   */
  abstract forceReconnect(accountId: string): Promise<void>
  /** Called when the application is visible again or online: reconnects the accounts whose connection was lost. */
  abstract reconnectDisconnected(): void
  /** Called when the account signs out, or signs in again: ends its connection and detaches all services from it. */
  abstract retireAccount(accountId: string): void

  // Both methods below must be called in the account's context: `connectionReady` after the first synchronisation of a
  // connection, `connectionFailed` if that has failed, or if received messages could not be stored.

  abstract connectionReady(): void
  abstract connectionFailed(): void
}

/**
 * A service that works on the sockets of accounts. `attach` is called before the first connection of a sign-in,
 * `detach` when the sign-in ends, both in the account's context. In between, connections can be lost and replaced.
 */
export interface SocketService {
  attach(): void
  detach(): void
}
