import type { AccountTurns } from '@/application/socket/account_turns'
import type { ChatQuestions } from '@/application/socket/chat_questions'
import type { Guard } from '@/core/errors/guard'
import { FormatException } from '@/core/exceptions/format_exception'
import type { Conversation } from '@/domain/chat/chats/conversation'
import type { ConversationSyncRepository } from '@/domain/chat/history/conversation_sync_repository'
import type { RecoveryEvidence } from '@/domain/chat/history/history_page'
import type { HistoryPlace } from '@/domain/chat/history/history_walk'
import { withHistoryPage, withRange } from '@/domain/chat/history/with_history_page'
import { MessagePosition } from '@/domain/chat/messages/message_position'
import type { PrivateMessage } from '@/domain/chat/messages/private_message'
import { whileCurrent } from '@/platform/promises/while_current'
import type { ReceivedKeyVersions } from '../encryption/received_key_versions'
import { readSyncHistoryPage, type SyncHistoryPage } from './models/sync_history_page'
import { fromSyncedMessage } from './models/sync_private_messages'

/** A walk through the history of a conversation. All its requests and pages carry the same session id. */
export interface HistoryWalk {
  readonly conversation: Conversation
  readonly sessionId: string
  readonly isCurrent: () => boolean
}

/** A page that is stored. */
export interface LoadedHistoryPage extends Omit<SyncHistoryPage, 'messages'> {
  /** The messages as they are stored, without those that were deleted or cleared. */
  readonly messages: readonly PrivateMessage[]
  /** The ids of all messages in the page, including deleted and cleared ones. */
  readonly messageIds: readonly string[]
  /** There is nothing older on the server. */
  readonly historyExhausted: boolean
  /** The page has brought new messages, and further pages will bring more. */
  readonly newerFound: boolean
}

interface HistoryPageServices {
  readonly conversations: ConversationSyncRepository
  readonly keyVersions: Pick<ReceivedKeyVersions, 'note'>
  readonly questions: ChatQuestions
  readonly turns: AccountTurns
  readonly guard: Guard
}

const patience = 10_000
const mostOverlap = 10

/** Fetches a conversation's history page by page, and stores each page together with the new sync state. */
export class HistoryPages {
  constructor(private readonly services: HistoryPageServices) {}

  async fetch(walk: HistoryWalk, place: HistoryPlace, pageIndex: number): Promise<LoadedHistoryPage> {
    const { conversations, questions, turns } = this.services
    const { conversation, sessionId, isCurrent } = walk
    const still = whileCurrent(isCurrent)
    const { cursorMessageId, continuationToken, ...bounds } = place
    const answer = await still(
      questions.ask({
        event: 'sync.history.messages.request',
        payload: {
          ...bounds,
          sessionId,
          peerUserId: conversation.peerId,
          cursorMessageId: cursorMessageId ?? '',
          clientKeyNamespace: await still(conversations.databaseNamespace(conversation.accountId)),
          pageIndex,
          ...(continuationToken !== null && { continuationToken }),
          limit: place.mode === 'catchup' ? 10 : 30,
          sendDateTime: 0,
        },
        // The answer with the first page may lack `pageIndex`.
        repeated: ['sessionId', 'peerUserId', ...(pageIndex > 0 ? ['pageIndex'] : [])],
        patience,
      }),
    )
    return still(turns.take(() => this.store(walk, readSyncHistoryPage(answer))))
  }

  private async store(walk: HistoryWalk, page: SyncHistoryPage): Promise<LoadedHistoryPage> {
    const { conversations, keyVersions } = this.services
    const { conversation, sessionId, isCurrent } = walk
    const { mode, pageIndex, fromMessageId } = page
    const received = page.messages.filter((message) => message !== null)
    if (received.length < page.messages.length) this.report('A message of the history is damaged')
    const messageIds = received.map(({ messageId }) => messageId)
    const [oldestOverlap] = checkOverlap(page, messageIds)
    const known = await conversations.syncState(conversation)
    const applied = withHistoryPage(known, { ...page, messageIds })
    const state =
      oldestOverlap !== undefined && fromMessageId !== null
        ? withRange(applied, oldestOverlap, fromMessageId)
        : applied
    const isNew = (id: string) => !page.overlapMessageIds.includes(id)
    const newerFound = mode === 'forward' && page.hasMore && messageIds.some(isNew)

    const messages = await conversations.reconcileHistory(
      {
        ...conversation,
        sessionId,
        pageIndex,
        messages: received
          .map((message) => fromSyncedMessage(conversation, message))
          .filter((message) => this.belongs(conversation, message)),
        state,
        evidence: evidenceOf(page, newerFound),
      },
      isCurrent,
    )
    keyVersions.note(conversation.accountId, messages)
    return { ...page, messages, messageIds, historyExhausted: state.historyExhausted, newerFound }
  }

  /** Returns whether a message belongs to this history. If not, it is reported and skipped; the others are stored. */
  private belongs({ accountId, peerId }: Conversation, message: PrivateMessage): boolean {
    const { senderId, receiverId, ttlSeconds, payload } = message
    const isHere =
      (senderId === accountId && receiverId === peerId) || (senderId === peerId && receiverId === accountId)
    // Timed messages do not belong to the history: the service delivers them separately.
    const isTimed = (ttlSeconds ?? 0) > 0 && payload.encryptionType === 'e2ee'
    if (isHere && !isTimed) return true
    this.report(isHere ? 'Timed message in normal history' : 'Wrong history conversation')
    return false
  }

  private report(problem: string): void {
    this.services.guard.capture(new FormatException(problem), 'HistoryPages.store')
  }
}

/** Returns the ids that the page repeats from before its start, oldest first. Throws if they are inconsistent. */
function checkOverlap(page: SyncHistoryPage, messageIds: readonly string[]): string[] {
  const { mode, fromMessageId, overlapMessageIds } = page
  const { compare } = MessagePosition
  const isSound =
    new Set(messageIds).size === messageIds.length &&
    new Set(overlapMessageIds).size === overlapMessageIds.length &&
    overlapMessageIds.length <= mostOverlap &&
    overlapMessageIds.every(
      (id) =>
        mode === 'forward' &&
        fromMessageId !== null &&
        compare(id, fromMessageId) < 0 &&
        messageIds.includes(id),
    )
  if (!isSound) throw new FormatException('Invalid History repair boundary')
  return overlapMessageIds.toSorted(compare)
}

function evidenceOf(page: SyncHistoryPage, newerFound: boolean): RecoveryEvidence {
  const { mode, hasMore, scanIncomplete, snapshotUpperMessageId } = page
  const isAtEnd = mode !== 'forward' || !hasMore
  return { reachedHead: !scanIncomplete && isAtEnd, head: newerFound ? snapshotUpperMessageId : null }
}
