import { integer, type JsonReader, object, text } from '@/core/json/json_reader'
import type { Conversation } from '@/domain/chat/chats/conversation'
import type { HistoryRequest } from '@/domain/chat/history/history_request'
import { AccountRecords } from '@/infrastructure/account/account_records'
import type { AppDatabase } from '@/infrastructure/database/app_database'
import { ObsoleteWorkException } from '@/platform/promises/while_current'
import { ChatControlDao } from '../controls/chat_control_dao'
import { ConversationSyncDao } from './conversation_sync_dao'
import { type HistoryProjection, historyCheckKey, readsNewestEnd } from './history_check'

export const historyRequestKey = (peerId: string) => `chat.request.${peerId}`

/** A stored request. `page`: the index of the page that has to come next. */
export interface OpenHistoryRequest {
  readonly session: string
  readonly page: number
  readonly epoch: string
  readonly expectedHead: string | null
  readonly mode: string
  readonly snapshot: string | null
  /** What the chat showed when the request was made. */
  readonly projection: HistoryProjection | null
}

const readProjection: JsonReader<HistoryProjection> = object((field) => ({
  visible: field('visible', text, null),
  revision: field('revision', integer),
  incoming: field('incoming', text, null),
}))

const readRequest: JsonReader<OpenHistoryRequest> = object((field) => ({
  session: field('session', text),
  page: field('page', integer),
  epoch: field('epoch', text),
  expectedHead: field('expectedHead', text, null),
  mode: field('mode', text),
  snapshot: field('snapshot', text, null),
  projection: field('projection', readProjection, null),
}))

/** Stores the latest history request of each conversation. Only its pages are accepted, in order and each once. */
export class HistoryRequestDao {
  private readonly records: AccountRecords
  private readonly controls: ChatControlDao
  private readonly states: ConversationSyncDao

  constructor(private readonly database: AppDatabase) {
    this.records = new AccountRecords(database)
    this.controls = new ChatControlDao(database)
    this.states = new ConversationSyncDao(database)
  }

  startHistoryRequest(request: HistoryRequest): Promise<void> {
    const { accountId, peerId, sessionId: session, epoch, expectedHead, mode, snapshot } = request
    return this.database.transaction(async () => {
      await this.controls.refuseUnresolvedControl(request)
      const projection = await this.projection(request)
      await this.put(request, { session, page: 0, epoch, expectedHead, mode, snapshot, projection })
      if (!readsNewestEnd(mode)) return
      const namespace = await this.states.databaseNamespace(accountId)
      const check = { namespace, epoch, checked: false, deferred: true, target: expectedHead }
      await this.records.put(accountId, historyCheckKey(peerId), check)
    })
  }

  /**
   * Throws if this is not the next page of the open request, or if the server still has to clear the conversation. Part
   * of the transaction that stores the page.
   */
  async advanceHistoryRequest(conversation: Conversation, sessionId: string, page: number): Promise<void> {
    await this.controls.refuseUnresolvedControl(conversation)
    const request = await this.openRequest(conversation)
    if (request?.session !== sessionId || request.page !== page) {
      throw new ObsoleteWorkException('Obsolete history response')
    }
    await this.put(conversation, { ...request, page: page + 1 })
  }

  /** Does nothing if another request has replaced this one. */
  cancelHistoryRequest(conversation: Conversation, sessionId: string): Promise<void> {
    const { accountId, peerId } = conversation
    return this.database.transaction(async () => {
      const request = await this.openRequest(conversation)
      if (request?.session === sessionId) await this.records.delete(accountId, historyRequestKey(peerId))
    })
  }

  openRequest({ accountId, peerId }: Conversation): Promise<OpenHistoryRequest | null> {
    return this.records.get(accountId, historyRequestKey(peerId), readRequest)
  }

  /** Returns what the chat shows now. */
  projection({ accountId, peerId }: Conversation): Promise<HistoryProjection | null> {
    return this.database.first(
      `SELECT last_message_id AS visible,preview_revision AS revision,latest_incoming_message_id AS incoming
       FROM chats WHERE user_account_id=? AND peer_id=?`,
      [accountId, peerId],
    )
  }

  private put({ accountId, peerId }: Conversation, request: OpenHistoryRequest): Promise<void> {
    return this.records.put(accountId, historyRequestKey(peerId), request)
  }
}
