import { filter, firstValueFrom } from 'rxjs'
import type { ConversationHistoryWatch } from '@/application/chat/catching_up/conversation_history_sync'
import type { HistorySyncUpdate } from '@/application/chat/catching_up/history_update'
import { StorageFailure } from '@/core/errors/failure'
import {
  type ConversationSyncState,
  coversHistory,
  isOlderHistoryComplete,
} from '@/domain/chat/history/conversation_sync_state'
import { MessagePosition } from '@/domain/chat/messages/message_position'
import type { PrivateMessage } from '@/domain/chat/messages/private_message'
import type { PrivateMessageViewModel } from '../models/private_message_view_model'
import type { PrivateMessageState } from '../private_message_state'
import type { ChatContext } from './chat_context'
import type { ChatServices } from './chat_services'
import type { Timeline } from './timeline'

type Oldest = Pick<PrivateMessageViewModel, 'messageId'>
type Page = readonly Pick<PrivateMessage, 'messageId'>[]

/**
 * Decides what to do with a stored page before the oldest message on screen: `show` it, `fetch` what may be missing
 * there from the server, or `complete`, because the conversation begins here.
 */
export function judgeOlderPage(
  page: Page,
  { messageId }: Oldest,
  state: ConversationSyncState,
  /** True if the server has just searched back to the beginning of the conversation. */
  isExhausted = false,
): 'show' | 'fetch' | 'complete' {
  const isComplete = isExhausted || isOlderHistoryComplete(state, messageId)
  if (page.length === 0) return isComplete ? 'complete' : 'fetch'
  const last = page.findLast((message) => message.messageId !== null)?.messageId ?? null
  if (isComplete || messageId === null || last === null) return 'show'
  return coversHistory(state, messageId, last) ? 'show' : 'fetch'
}

/** Returns the newer part of the page, back to the next known gap. Only that part can be shown without the server. */
export function upToGap<M extends Page[number]>(
  page: readonly M[],
  { messageId }: Oldest,
  { ranges }: Pick<ConversationSyncState, 'ranges'>,
): readonly M[] {
  if (messageId === null) return page
  const { compare } = MessagePosition
  const above = ranges.findLastIndex(([lower]) => compare(lower, messageId) <= 0)
  const end = ranges[above - 1]?.[1]
  return end ? page.filter((message) => !message.messageId || compare(message.messageId, end) > 0) : page
}

/** Milliseconds before loading is tried again after a failure. The pause doubles with each failure. */
const firstPause = 5_000
const longestPause = 60_000

/** Loads older messages than those on screen: from this device, and from the server where this device has gaps. */
export class OlderHistory {
  /** The message before which loading has failed. It is tried again after a pause, or when any page has arrived. */
  private stuckAt: number | null = null
  private pause = firstPause
  private pausing: ReturnType<typeof setTimeout> | undefined
  private loading: Promise<void> | null = null

  constructor(
    private readonly chat: ChatContext,
    private readonly timeline: Timeline,
    private readonly watch: ConversationHistoryWatch,
    private readonly services: Pick<ChatServices, 'messages' | 'conversations'>,
  ) {
    chat.own(watch.updates.subscribe((update) => this.follow(update)))
    chat.own(() => clearTimeout(this.pausing))
    chat.own(
      timeline.changes.subscribe(({ isCut }) => {
        if (isCut && chat.state.olderHistory === 'complete') chat.patch({ olderHistory: 'more' })
      }),
    )
  }

  /** Loads the next page of older messages. Calls during a load get the same promise. */
  readonly load = (): Promise<void> => {
    this.loading ??= this.loadPage().finally(() => {
      this.loading = null
    })
    return this.loading
  }

  private async loadPage(): Promise<void> {
    const { olderHistory, messages } = this.chat.state
    const oldest = messages.at(-1)
    if (!oldest || olderHistory !== 'more' || oldest.localId === this.stuckAt) return
    this.chat.patch({ olderHistory: 'loading' })
    try {
      const next = await this.loadBefore(oldest)
      const isStillOldest = this.chat.state.messages.at(-1)?.localId === oldest.localId
      this.chat.patch({ olderHistory: next === 'complete' && !isStillOldest ? 'more' : next })
      if (next === 'complete') await this.timeline.reachBeginning()
    } catch {
      // The repository has already reported the error.
      this.pauseAt(oldest)
      this.chat.patch({ olderHistory: 'more' })
      this.chat.tell(new StorageFailure())
    }
  }

  /** To be called when the peer no longer blocks the user: the history can be loaded again. */
  readonly restore = (): void => {
    if (this.chat.state.olderHistory === 'deferred') this.chat.patch({ olderHistory: 'more' })
    void this.watch.request({ kind: 'catchup' }, { force: true })
  }

  private async loadBefore(oldest: PrivateMessageViewModel): Promise<PrivateMessageState['olderHistory']> {
    const { conversation } = this.chat
    let isExhausted = false
    while (!this.chat.isClosed) {
      const reading = this.timeline.beginReading()
      const [page, state] = await Promise.all([
        this.services.messages.getMessages(conversation, { beforeLocalId: oldest.localId }),
        this.services.conversations.syncState(conversation),
      ])
      const judgement = judgeOlderPage(page, oldest, state, isExhausted)
      if (judgement === 'complete') return 'complete'
      if (judgement === 'show') {
        await this.timeline.addPage(reading, page, oldest)
        return 'more'
      }
      const ended = firstValueFrom(this.watch.updates.pipe(filter(({ active }) => !active)), {
        defaultValue: null,
      })
      if (await this.watch.request({ kind: 'older', before: oldest.messageId })) {
        const end = await ended
        if (end?.stillBlocked) return 'deferred'
        isExhausted = end?.page?.hasMore === false && end.page.fromMessageId === null
        if (!end?.failed) continue
        this.pauseAt(oldest)
        return 'more'
      }
      if (this.watch.active) {
        await ended
        continue
      }
      const known = upToGap(page, oldest, state)
      await this.timeline.addPage(reading, known, oldest)
      if (known.length === 0) this.pauseAt(oldest)
      return 'more'
    }
    return 'more'
  }

  private follow({ page, stillBlocked }: HistorySyncUpdate): void {
    if (stillBlocked) this.chat.patch({ olderHistory: 'deferred' })
    if (!page) return
    this.pause = firstPause
    this.goOn()
  }

  /** Tries again after a pause, because the user cannot scroll on to trigger another load. */
  private pauseAt({ localId }: PrivateMessageViewModel): void {
    if (this.chat.isClosed) return
    this.stuckAt = localId
    clearTimeout(this.pausing)
    this.pausing = setTimeout(() => this.goOn(), this.pause)
    this.pause = Math.min(this.pause * 2, longestPause)
  }

  private goOn(): void {
    clearTimeout(this.pausing)
    if (this.stuckAt === null) return
    this.stuckAt = null
    void this.load()
  }
}
