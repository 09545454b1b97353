import type { SendTransport } from '@/application/abstractions/socket/send_transport'
import { AccountContext } from '@/core/context/account_context'
import type { JsonRecord } from '@/core/json/json_reader'
import type { MessageActionType } from '@/domain/constants/message_action_type'
import type { HistoryMode } from '@/domain/entities/history/history_request'

/** A message that both sides know. */
interface Position {
  readonly messageId: string
  readonly sendDateTime: number
}

export interface PendingStatusRequest {
  readonly sessionId: string
  readonly receiverUserId: string
  /** The local ids in question, at most 1000. */
  readonly clientKeys: readonly number[]
  /** What stands before and after them, at most 30 pairs. */
  readonly messages: readonly { readonly start: Position | null; readonly end: Position | null }[]
}

export interface HistoryPageRequest {
  readonly sessionId: string
  readonly peerUserId: string
  readonly mode: HistoryMode
  readonly cursorMessageId: string | null
  readonly fromMessageId: string | null
  readonly snapshotUpperMessageId: string | null
  readonly clientKeyNamespace: string | null
  readonly pageIndex: number
  /** Where the service goes on, as it has said itself. */
  readonly continuationToken: string | null
}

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

  /** `request` is a first question, or the next one as the service has put it in its answer. */
  pendingStatus(request: PendingStatusRequest | JsonRecord, clientKeyNamespace: string): Promise<void> {
    return this.send('sync.pending.messages.request', { ...request, clientKeyNamespace })
  }

  /** "sync_blocked" is the reason of a refusal because the peer has blocked the account. */
  history({ cursorMessageId, continuationToken, ...request }: HistoryPageRequest): Promise<void> {
    return this.send('sync.history.messages.request', {
      ...request,
      cursorMessageId: cursorMessageId ?? '',
      ...(continuationToken !== null && { continuationToken }),
      limit: request.mode === 'catchup' ? 10 : 30,
      sendDateTime: 0,
    })
  }

  private send(event: string, payload: JsonRecord): Promise<void> {
    return this.transport.send({ topic: `user:${AccountContext.currentId}`, event, payload })
  }
}
