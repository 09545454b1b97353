import { AccountContext } from '@/core/context/account_context'
import type { JsonRecord } from '@/core/json/json_reader'
import type { MessageActionType } from '@/domain/chat/messages/message_action_type'
import type { SendTransport } from './send_transport'

/**
 * What an account asks the chat service for, in the account's context. The service answers with events of its own;
 * what these wait for is that it has accepted the request. They throw as `SendTransport.send`.
 */
export class ChatRequests {
  constructor(private readonly transport: SendTransport) {}

  /** Tells the peer what the user is just doing. */
  action(receiverUserId: string, type: MessageActionType): Promise<void> {
    return this.send('message.action', { receiverUserId, type })
  }

  /** Takes a timed message away from everybody at once. */
  deleteTimed(peerUserId: string, messageId: string): Promise<void> {
    const requestId = crypto.randomUUID()
    return this.send('chat.mutate', { requestId, action: 'delete', peerUserId, messageId, timed: true })
  }

  offlineMessages(sessionId: string): Promise<void> {
    return this.send('sync.offline.messages.request', { sessionId })
  }

  private send(event: string, payload: JsonRecord): Promise<void> {
    return this.transport.send({ topic: `user:${AccountContext.currentId}`, event, payload })
  }
}
