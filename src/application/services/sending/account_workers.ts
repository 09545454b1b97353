import type { AuthStateManager, SessionCheck } from '@/application/abstractions/auth_state_manager'
import type { SocketService } from '@/application/abstractions/socket/socket_auth_coordinator'
import { AccountContext } from '@/core/context/account_context'

/** One worker for each account that has a socket, for as long as its sign-in lasts. */
export class AccountWorkers<Worker extends { close(): void }> implements SocketService {
  private readonly workers = new Map<string, Worker>()

  constructor(
    private readonly accounts: Pick<AuthStateManager, 'captureSession'>,
    private readonly create: (accountId: string, isSignedIn: SessionCheck) => Worker,
  ) {}

  /** In the account's context; nothing happens for an account without a worker: it finds its work when it starts. */
  tell(accountId: string, action: (worker: Worker) => void): void {
    const worker = this.workers.get(accountId)
    if (worker) AccountContext.run(accountId, () => action(worker))
  }

  attach(): void {
    const accountId = AccountContext.currentId
    const isSignedIn = this.accounts.captureSession(accountId)
    if (isSignedIn) this.workers.set(accountId, this.create(accountId, isSignedIn))
  }

  detach(): void {
    const accountId = AccountContext.currentId
    this.workers.get(accountId)?.close()
    this.workers.delete(accountId)
  }
}
