import { firstValueFrom, Subject, type Subscription } from 'rxjs'
import type { PresenceCacheFactory } from '@/application/presence/presence_cache_factory'
import type { SocketAccount } from '@/application/socket/account_workers'
import type { EventGateService } from '@/application/socket/event_gate'
import { GatedWork } from '@/application/socket/gated_work'
import { SocketPushException } from '@/application/socket/socket_push_exception'
import { AccountContext } from '@/core/context/account_context'
import type { Guard } from '@/core/errors/guard'
import type { ChatCommandRepository } from '@/domain/chat/chats/chat_command_repository'
import type { Conversation } from '@/domain/chat/chats/conversation'
import type { ConversationSyncRepository } from '@/domain/chat/history/conversation_sync_repository'
import { firstPlace, type HistoryWish, isWorthAsking, nextPlace } from '@/domain/chat/history/history_walk'
import { MessagePosition } from '@/domain/chat/messages/message_position'
import type { PrivateMessageRepository } from '@/domain/chat/messages/private_message_repository'
import { AsyncMutex } from '@/platform/promises/async_mutex'
import { ObsoleteWorkException, whileCurrent } from '@/platform/promises/while_current'
import type { SendPrivateMessageSeenUseCase } from '../messages/send_private_message_seen_use_case'
import type { ChangeReplay } from './change_replay'
import { CreateSessionId } from './create_session_id'
import type { HistoryPages, LoadedHistoryPage } from './history_pages'
import type { ActiveHistoryRequest, HistorySyncUpdate } from './history_update'
import type { OrdinaryDeliveryStore } from './ordinary_delivery_store'
import type { OrdinaryDeliverySync } from './ordinary_delivery_sync'

export interface ConversationHistoryServices {
  readonly pages: HistoryPages
  readonly replay: ChangeReplay
  readonly conversations: ConversationSyncRepository
  readonly commands: Pick<ChatCommandRepository, 'hasUnresolvedControl'>
  readonly deliveries: Pick<OrdinaryDeliverySync, 'recoverOnDemand' | 'finishJump'>
  readonly deliveryStore: Pick<OrdinaryDeliveryStore, 'firstOfflineMessage'>
  readonly messages: Pick<PrivateMessageRepository, 'getFirstUnread'>
  readonly seen: Pick<SendPrivateMessageSeenUseCase, 'observeOfflineJump'>
  readonly presence: Pick<PresenceCacheFactory, 'forAccount'>
  readonly gate: EventGateService
  readonly guard: Guard
}

interface Request extends ActiveHistoryRequest {
  readonly wish: HistoryWish
}

export interface HistoryRequestOptions {
  /** Asks the server even if the device seems to have everything. */
  readonly force?: boolean
  readonly isInBackground?: boolean
}

const mostAttempts = 3
const secondTryAfter = 3_000

/**
 * Fetches the history of an open conversation: what is new on each connection, and further pages as the user reads on.
 * One request runs at a time.
 */
export class ConversationHistory {
  readonly updates = new Subject<HistorySyncUpdate>()
  active: ActiveHistoryRequest | null = null
  private readonly catchingUp: GatedWork
  private readonly states: Subscription
  /** Emits at the end of each attempt to catch up: true if the conversation is up to date. */
  private readonly attempts = new Subject<boolean>()
  private readonly beginnings = new AsyncMutex()
  private running: Promise<unknown> = Promise.resolve()
  /** A new id for each connection. Work that began with an earlier one is obsolete. */
  private epoch = crypto.randomUUID()
  private isCaughtUp = false

  constructor(
    private readonly conversation: Conversation,
    private readonly account: SocketAccount,
    private readonly services: ConversationHistoryServices,
  ) {
    const states = AccountContext.run(account.id, () => services.gate.stateStream)
    // Resets the state when a connection is lost, before the work below begins on the next one.
    this.states = states.subscribe((state) => {
      if (state !== 'open') this.beginAnew()
    })
    this.catchingUp = new GatedWork(services, account, 'ConversationHistory.catchUp', () => this.catchUp())
    void this.catchingUp.run()
  }

  close(): void {
    this.beginAnew()
    this.states.unsubscribe()
    this.catchingUp.close()
    this.updates.complete()
  }

  /**
   * Starts a request. Resolves with false if none is needed or possible: for example, there is no connection, or
   * another request is running. Otherwise, resolves with true as soon as the request has begun. Only a `catchup`
   * without `force` resolves at its end: with true if the conversation is up to date then.
   */
  request(wish: HistoryWish, options: HistoryRequestOptions = {}): Promise<boolean> {
    return AccountContext.run(this.account.id, () => this.start(wish, options))
  }

  /** Marks everything unread up to the message as seen, including messages that are not on this device yet. */
  async leapTo(messageId: string): Promise<void> {
    await this.leap(await this.firstWaiting(), messageId)
  }

  private async start(wish: HistoryWish, options: HistoryRequestOptions): Promise<boolean> {
    if (!this.catchingUp.isOpen) return false
    if (wish.kind === 'catchup' && !options.force) {
      if (this.isCaughtUp) return false
      const attempt = firstValueFrom(this.attempts, { defaultValue: false })
      this.catchingUp.run()
      return attempt
    }
    const request = await this.begin(wish, options)
    if (!request) return false
    void this.services.guard.runBoundary(async () => {
      await this.walk(request)
    }, 'ConversationHistory.walk')
    return true
  }

  private beginAnew(): void {
    this.epoch = crypto.randomUUID()
    this.isCaughtUp = false
  }

  private async catchUp(): Promise<void> {
    if (this.isCaughtUp) return
    const { conversation, epoch } = this
    const { deliveries, guard, replay } = this.services
    const isCurrent = () => epoch === this.epoch
    let isComplete = false
    try {
      await this.running.catch(() => {})
      const request = await this.begin({ kind: 'catchup' }, { isInBackground: true })
      void guard.runBoundary(() => deliveries.recoverOnDemand(conversation), 'Conversation.pendingDelivery')
      // No request was possible: the user is loading other pages, or the conversation is being cleared.
      if (!request) return this.catchingUp.runLater(secondTryAfter)
      const replaying = replay.run(isCurrent, conversation.peerId)
      ;[isComplete] = await Promise.all([this.walk(request), replaying])
      if (isCurrent()) this.isCaughtUp = isComplete
    } finally {
      this.attempts.next(isComplete && isCurrent())
    }
  }

  /**
   * Makes a request the active one. Returns null if there is nothing to ask for, another request is running, or the
   * server does not know yet that the conversation was cleared.
   */
  private begin(
    wish: HistoryWish,
    { force = false, isInBackground = false }: HistoryRequestOptions,
  ): Promise<Request | null> {
    const { commands, conversations } = this.services
    // One after the other, because a request that finds nothing to ask for must not keep the next one from beginning.
    return this.beginnings.synchronized(async () => {
      if (this.active || (await commands.hasUnresolvedControl(this.conversation))) return null
      if (!force && !isWorthAsking(await conversations.syncState(this.conversation), wish)) return null
      const kind = wish.kind === 'catchup' ? 'newer' : wish.kind
      const request = { wish, kind, isInBackground, isRecovering: kind !== 'older' && !isInBackground }
      this.tell(request)
      return request
    })
  }

  /** Fetches the pages of the request. Returns false if it stopped before the last one. */
  private walk(request: Request): Promise<boolean> {
    const { presence } = this.services
    const { accountId, peerId } = this.conversation
    const checkBlock = presence.forAccount(accountId).beginBlockCheck(peerId)
    const walking = this.fetchAll(request).then(
      (page) => {
        this.end(request, { page })
        return !page.scanIncomplete && !(page.mode === 'forward' && page.hasMore)
      },
      (error: unknown) => {
        const isBlocked =
          error instanceof SocketPushException && error.reason === 'sync_blocked' && !error.outcomeUnknown
        this.end(request, { failed: true, stillBlocked: isBlocked ? checkBlock() : null })
        if (isBlocked) return false
        throw error
      },
    )
    this.running = walking
    return walking
  }

  /**
   * Returns the last page. Starts again if messages were removed meanwhile, because that makes the requested pages
   * obsolete. If a `catchup` ends before the newest messages, starts again with the newest ones.
   */
  private async fetchAll(request: Request): Promise<LoadedHistoryPage> {
    const { epoch } = this
    const isCurrent = () => epoch === this.epoch
    for (let attempt = 1; ; attempt++) {
      const sessionId = CreateSessionId.newSession(this.account.id)
      try {
        const page = await this.fetchPages(request, { conversation: this.conversation, sessionId, isCurrent })
        const isBehind = page.mode === 'forward' && page.hasMore
        if (request.wish.kind !== 'catchup' || !isBehind) return page
      } catch (error) {
        const isInterrupted = error instanceof ObsoleteWorkException && isCurrent() && attempt < mostAttempts
        if (!isInterrupted) throw error
      } finally {
        await this.services.conversations.cancelHistoryRequest(this.conversation, sessionId)
      }
    }
  }

  /** `isAnew`: continues from the stored messages, without the continuation token of an earlier request. */
  private async fetchPages(
    request: Request,
    walk: Parameters<HistoryPages['fetch']>[0],
    isAnew = false,
  ): Promise<LoadedHistoryPage> {
    const { conversation, sessionId, isCurrent } = walk
    const { conversations, pages } = this.services
    const { wish } = request
    const still = whileCurrent(isCurrent)
    const firstWaiting = wish.kind === 'jump' ? await still(this.firstWaiting()) : null
    const known = await still(conversations.syncState(conversation))
    const state = isAnew ? { ...known, continuations: {} } : known
    let place = firstPlace(state, wish)
    await still(
      conversations.startHistoryRequest({
        ...conversation,
        sessionId,
        epoch: this.epoch,
        expectedHead: state.serverHead,
        mode: place.mode,
        snapshot: place.snapshotUpperMessageId,
      }),
    )
    for (let pageIndex = 0; ; pageIndex++) {
      const { continuationToken } = place
      const page = await still(pages.fetch(walk, place, pageIndex)).catch((error: unknown) => {
        // A service that has forgotten the continuation token refuses it without a reason, and would do so each time.
        const isRefused =
          error instanceof SocketPushException && !error.outcomeUnknown && !error.retryableRejection
        const isForgotten = continuationToken !== null && isRefused && error.reason !== 'sync_blocked'
        if (isAnew || !isForgotten) throw error
      })
      if (!page) return this.fetchPages(request, walk, true)
      if (page.mode === 'jump') await this.leap(firstWaiting, this.newestIn(page))
      const next = nextPlace(page)
      if (!next) return page
      place = next
      this.tell({ ...request, isRecovering: request.isRecovering || page.newerFound }, { page })
    }
  }

  /** Returns the id of the oldest message that the user has not seen: a stored one, or one that waits on the server. */
  private async firstWaiting(): Promise<string | null> {
    const { deliveryStore, messages } = this.services
    const [offline, unread] = await Promise.all([
      deliveryStore.firstOfflineMessage(this.conversation),
      messages.getFirstUnread(this.conversation),
    ])
    if (offline === null || unread === null) return offline ?? unread?.messageId ?? null
    return MessagePosition.compare(offline, unread.messageId) < 0 ? offline : unread.messageId
  }

  private newestIn({ messages }: LoadedHistoryPage): string | null {
    return messages
      .filter(({ senderId, ttlSeconds }) => senderId === this.conversation.peerId && ttlSeconds === null)
      .map(({ messageId }) => messageId)
      .reduce(MessagePosition.later, null)
  }

  /** Marks everything from the first waiting message to the newest one as seen. */
  private async leap(firstWaiting: string | null, newest: string | null): Promise<void> {
    const { deliveries, seen } = this.services
    if (firstWaiting === null || newest === null || MessagePosition.compare(firstWaiting, newest) > 0) return
    await seen.observeOfflineJump(this.conversation, firstWaiting, newest)
    await deliveries.finishJump(this.conversation, newest)
  }

  private end(request: Request, news: Partial<HistorySyncUpdate>): void {
    this.active = null
    this.tell({ ...request, isRecovering: false }, { ...news, active: false })
  }

  private tell({ wish, ...request }: Request, news: Partial<HistorySyncUpdate> = {}): void {
    if (news.active !== false) this.active = request
    this.updates.next({
      active: true,
      page: null,
      failed: false,
      stillBlocked: null,
      ...request,
      ...news,
    })
  }
}
