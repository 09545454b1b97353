import { AccountContext } from '@/core/context/account_context'
import { type SendPacket, SendTransport } from './send_transport'
import { UserSocketSession } from './user_socket_session'

/** The socket sessions, one for each account; everything here is for the account in whose context it runs. */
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
