import { object, text } from '@/core/json/json_reader'
import type { Conversation } from '@/domain/chat/chats/conversation'
import { type ConversationSyncState, coversHistory } from '@/domain/chat/history/conversation_sync_state'
import { MessagePosition } from '@/domain/chat/messages/message_position'
import { AccountRecords, readRecord } from '@/infrastructure/account/account_records'
import type { AppDatabase } from '@/infrastructure/database/app_database'
import { ConversationSyncDao, ordinaryHeadKey } from './conversation_sync_dao'
import { explainsProjection, type HistoryCheck, historyCheckKey, readsNewestEnd } from './history_check'
import { HistoryRequestDao, type OpenHistoryRequest } from './history_request_dao'

const readTarget = object((field) => field('target', text, null))

/** The newest message of a page, and the newest one from the peer (`incoming`). */
export interface NewestOfPage {
  readonly latest: string | null
  readonly latestRevision: number
  readonly incoming: string | null
}

/** Determines, once history was fetched up to the newest message, whether the chat still needs more of it. */
export class HistoryCheckDao {
  private readonly records: AccountRecords
  private readonly states: ConversationSyncDao
  private readonly requests: HistoryRequestDao

  constructor(private readonly database: AppDatabase) {
    this.records = new AccountRecords(database)
    this.states = new ConversationSyncDao(database)
    this.requests = new HistoryRequestDao(database)
  }

  /** Part of the transaction that stores the page. `applied`: the sync state that was saved with the page. */
  async completeHistoryCheck(
    conversation: Conversation,
    sessionId: string,
    applied: ConversationSyncState,
    newest: NewestOfPage,
  ): Promise<void> {
    const request = await this.requests.openRequest(conversation)
    if (request?.session !== sessionId) throw new Error('Obsolete History check')
    if (!readsNewestEnd(request.mode) || applied.hasMoreNewer) return
    const state = await this.states.syncState(conversation)
    await this.saveCheck(conversation, request, applied, state, newest)
    const head = await this.ordinaryHead(conversation)
    await this.setSyncNeeded(conversation, isSyncNeeded(head, request, applied, state))
  }

  private async saveCheck(
    conversation: Conversation,
    request: OpenHistoryRequest,
    applied: ConversationSyncState,
    state: ConversationSyncState,
    { latest, latestRevision, incoming }: NewestOfPage,
  ): Promise<void> {
    const { later } = MessagePosition
    const { accountId, peerId } = conversation
    const { epoch, expectedHead, projection, snapshot } = request
    const head = snapshot === null ? later(expectedHead, applied.forwardSnapshot) : applied.forwardSnapshot
    const before = await this.records.get(accountId, historyCheckKey(peerId), readTarget)
    const target = later(before, state.serverHead)
    const incomingMax = later(projection?.incoming ?? null, incoming)
    const found: HistoryCheck = { projection, latest, latestRevision, incomingMax }
    const isExplained = explainsProjection(found, await this.requests.projection(conversation), state)
    const deferred = later(head, target) !== head || !isExplained
    const check = { namespace: applied.namespace, epoch, checked: true, head, target, ...found, deferred }
    await this.records.put(accountId, historyCheckKey(peerId), check)
  }

  /** Returns the noted newest message that is not timed or, if nothing is noted, the message in the chat's preview. */
  private async ordinaryHead({ accountId, peerId }: Conversation): Promise<string | null> {
    const told = await this.records.getText(accountId, ordinaryHeadKey(peerId))
    if (told !== null) return readRecord(told, text)
    const shown = await this.requests.projection({ accountId, peerId })
    return shown?.visible ?? null
  }

  private async setSyncNeeded({ accountId, peerId }: Conversation, isNeeded: boolean): Promise<void> {
    await this.database.run(
      `UPDATE chats SET history_sync_needed=?1,projection_version=projection_version+1
       WHERE user_account_id=?2 AND peer_id=?3 AND history_sync_needed<>?1`,
      [isNeeded, accountId, peerId],
    )
  }
}

function isSyncNeeded(
  head: string | null,
  { mode }: OpenHistoryRequest,
  { forwardSnapshot }: ConversationSyncState,
  state: ConversationSyncState,
): boolean {
  if (state.hasMoreNewer) return true
  if (head === null || coversHistory(state, head)) return false
  // After a jump, `head` may be among the skipped messages, which need not be fetched.
  return mode !== 'jump' || forwardSnapshot === null || MessagePosition.compare(head, forwardSnapshot) > 0
}
