import { AccountContext } from '@/core/context/account_context'
import type { JsonRecord } from '@/core/json/json_reader'
import type { MessageActionType } from '@/domain/chat/messages/message_action_type'
import type { SendTransport } from './send_transport'

/**
 * Sends requests to the chat service. All methods must be called in the account's context. They resolve when the
 * service has accepted the request, because its answers are separate events. They throw the errors of
 * `SendTransport.send`.
 */
export class ChatRequests {
  constructor(private readonly transport: SendTransport) {}

  /** Tells the peer what the user is doing, for example typing. */
  action(receiverUserId: string, type: MessageActionType): Promise<void> {
    return this.send('message.action', { receiverUserId, type })
  }

  /** Deletes a timed message for both users at once. */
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
