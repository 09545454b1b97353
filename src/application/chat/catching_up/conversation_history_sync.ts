import type { Observable } from 'rxjs'
import type { AuthStateManager } from '@/application/account/auth_state_manager'
import type { Conversation } from '@/domain/chat/chats/conversation'
import type { HistoryWish } from '@/domain/chat/history/history_walk'
import {
  ConversationHistory,
  type ConversationHistoryServices,
  type HistoryRequestOptions,
} from './conversation_history'
import type { ActiveHistoryRequest, HistorySyncUpdate } from './history_update'

interface WatchedHistory {
  readonly history: ConversationHistory
  watchers: number
}

/** Keeps the history of open conversations in sync with the server. */
export class ConversationHistorySync {
  private readonly watched = new Map<string, WatchedHistory>()

  constructor(
    private readonly accounts: Pick<AuthStateManager, 'captureSession'>,
    private readonly services: ConversationHistoryServices,
  ) {}

  /** Keeps the conversation up to date until the watch is closed: catches up at once, and on each connection. */
  watch(conversation: Conversation): ConversationHistoryWatch {
    const { accountId: id, peerId } = conversation
    const key = `${id} ${peerId}`
    const watched = this.watched.get(key) ?? {
      history: new ConversationHistory(
        conversation,
        { id, isSignedIn: this.accounts.captureSession(id) ?? (() => false) },
        this.services,
      ),
      watchers: 0,
    }
    watched.watchers++
    this.watched.set(key, watched)
    return new ConversationHistoryWatch(watched.history, () => {
      watched.watchers--
      if (watched.watchers > 0) return
      this.watched.delete(key)
      watched.history.close()
    })
  }
}

export class ConversationHistoryWatch {
  private isClosed = false

  constructor(
    private readonly history: ConversationHistory,
    private readonly leave: () => void,
  ) {}

  get updates(): Observable<HistorySyncUpdate> {
    return this.history.updates.asObservable()
  }

  /** The request that is running now; null if there is none. */
  get active(): ActiveHistoryRequest | null {
    return this.isClosed ? null : this.history.active
  }

  /** As `ConversationHistory.request`. */
  async request(wish: HistoryWish, options?: HistoryRequestOptions): Promise<boolean> {
    return !this.isClosed && this.history.request(wish, options)
  }

  /** As `ConversationHistory.leapTo`. */
  async leapTo(messageId: string): Promise<void> {
    if (!this.isClosed) await this.history.leapTo(messageId)
  }

  close(): void {
    if (this.isClosed) return
    this.isClosed = true
    this.leave()
  }
}
