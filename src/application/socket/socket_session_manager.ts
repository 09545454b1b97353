import { AccountContext } from '@/core/context/account_context'
import { type SendPacket, SendTransport } from './send_transport'
import { UserSocketSession } from './user_socket_session'

/** Holds one socket session for each account. All methods are for the account in whose context they are called. */
export class SocketSessionManager extends SendTransport {
  private readonly sessions = new Map<string, UserSocketSession>()

  getOrCreateSession(): UserSocketSession {
    const accountId = AccountContext.currentId
    const session = this.sessions.get(accountId) ?? new UserSocketSession(accountId)
    this.sessions.set(accountId, session)
    return session
  }

  removeSession(): void {
    const accountId = AccountContext.currentId
    this.sessions.get(accountId)?.dispose()
    this.sessions.delete(accountId)
  }

  send(packet: SendPacket): Promise<void> {
    return this.getOrCreateSession().send(packet)
  }
}
