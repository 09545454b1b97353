import type { AuthStateManager, SessionCheck } from '@/application/account/auth_state_manager'
import { AccountContext } from '@/core/context/account_context'
import type { SocketService } from './socket_auth_coordinator'

/** An account during one sign-in. */
export interface SocketAccount {
  readonly id: string
  readonly isSignedIn: SessionCheck
}

/** One worker for each account that has a socket, for as long as its sign-in lasts. */
export class AccountWorkers<Worker extends { close(): void }> implements SocketService {
  private readonly workers = new Map<string, Worker>()

  constructor(
    private readonly accounts: Pick<AuthStateManager, 'captureSession'>,
    private readonly create: (account: SocketAccount) => Worker,
  ) {}

  attach(): void {
    const id = AccountContext.currentId
    const isSignedIn = this.accounts.captureSession(id)
    if (isSignedIn) this.workers.set(id, this.create({ id, isSignedIn }))
  }

  detach(): void {
    this.of(AccountContext.currentId)?.close()
    this.workers.delete(AccountContext.currentId)
  }

  /** Returns undefined if the account has no worker. Its next worker will look for unfinished work by itself. */
  protected of(accountId: string): Worker | undefined {
    return this.workers.get(accountId)
  }
}
