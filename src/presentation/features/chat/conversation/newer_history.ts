import type { ConversationHistoryWatch } from '@/application/chat/catching_up/conversation_history_sync'
import type { LoadedHistoryPage } from '@/application/chat/catching_up/history_pages'
import type { ActiveHistoryRequest, HistorySyncUpdate } from '@/application/chat/catching_up/history_update'
import type { NewerHistoryStatus } from '../private_message_state'
import type { ChatContext } from './chat_context'
import type { ChatServices } from './chat_services'
import type { Timeline } from './timeline'
import type { UnreadMessages } from './unread_messages'

/**
 * Why newer messages are fetched, by rising priority: as a background check, to read on, or to jump to the newest one.
 */
const wishes = ['background', 'newer', 'jump'] as const
type Wish = (typeof wishes)[number]

/** How the last request for newer messages has ended. */
interface Outcome {
  readonly status: 'idle' | 'incomplete' | 'failed'
  readonly isInBackground: boolean
}

const settled: Outcome = { status: 'idle', isInBackground: true }

export function outcomeOfRequest(
  {
    failed,
    isInBackground,
    page,
    stillBlocked,
  }: Pick<HistorySyncUpdate, 'failed' | 'isInBackground' | 'stillBlocked'> & {
    readonly page: Pick<LoadedHistoryPage, 'mode' | 'hasMore' | 'scanIncomplete'> | null
  },
  isRecoveryNeeded: boolean,
): Outcome {
  if (stillBlocked) return settled
  // If the server stopped searching early, that is a failure. But if a message is known to be missing, the search is
  // `incomplete`, and the user can continue it.
  if (failed || (page?.scanIncomplete && !isRecoveryNeeded)) return { status: 'failed', isInBackground }
  const hasMore = page?.scanIncomplete || (page?.mode === 'forward' && page.hasMore)
  return { status: hasMore ? 'incomplete' : 'idle', isInBackground }
}

/**
 * Returns the status to show. Running requests and the outcomes of background checks are shown only if a message is
 * known to be missing.
 */
export function newerHistoryToShow(facts: {
  readonly outcome: Outcome
  readonly active: ActiveHistoryRequest | null
  readonly isRecoveryNeeded: boolean
  readonly isScrollUp: boolean
}): NewerHistoryStatus {
  const { outcome, active, isRecoveryNeeded, isScrollUp } = facts
  if (active && active.kind !== 'older') return active.isRecovering && isRecoveryNeeded ? 'loading' : 'idle'
  const isWorthTelling = isRecoveryNeeded || !outcome.isInBackground
  const status = isWorthTelling && outcome.status !== 'idle' ? outcome.status : 'idle'
  return isScrollUp && status === 'incomplete' ? 'idle' : status
}

/** Catches up with messages that the server has and this device lacks. */
export class NewerHistory {
  private outcome = settled
  private isRecoveryNeeded = false
  private wish: Wish | null = null
  private failedWish: Exclude<Wish, 'background'> = 'newer'

  constructor(
    private readonly chat: ChatContext,
    private readonly timeline: Timeline,
    private readonly unread: Pick<UnreadMessages, 'skip'>,
    private readonly watch: ConversationHistoryWatch,
    private readonly services: Pick<ChatServices, 'conversations'>,
  ) {
    chat.own(watch.updates.subscribe((update) => this.follow(update)))
    chat.own(
      services.conversations.watchHistoryRecoveryNeeded(chat.conversation).subscribe((isNeeded) => {
        this.isRecoveryNeeded = isNeeded
        this.show()
        if (isNeeded) void this.ask('background')
      }),
    )
  }

  /** Fetches the next newer messages, after an earlier request has stopped before the end. */
  readonly loadNewer = (): Promise<void> => this.ask('newer')

  readonly retry = (): Promise<void> => this.ask(this.failedWish)

  /**
   * To be called when the user reaches the newest message on this device: if newer ones are known to be missing, they
   * may be fetched in the background.
   */
  readonly reachEdge = (): Promise<void> => this.ask('background')

  /** Marks unread messages as seen, because the user skips them, and goes to the newest message. */
  readonly jump = async (): Promise<void> => {
    await this.unread.skip()
    await this.goToLatest()
  }

  readonly goToLatest = async (): Promise<void> => {
    this.show()
    if (await this.isBehind()) await this.ask('jump')
    else this.chat.announce({ name: 'scrollToLatest' })
  }

  /** Updates the status that the user sees. To be called after scrolling, too: the status depends on the position. */
  show(): void {
    const { outcome, isRecoveryNeeded, watch, chat } = this
    const { isScrollUp } = chat.state
    const facts = { outcome, isRecoveryNeeded, isScrollUp, active: watch.active }
    chat.patch({ newerHistory: newerHistoryToShow(facts) })
  }

  /** Starts a request. While another one is running, only the wish with the highest priority is kept for later. */
  private async ask(wish: Wish): Promise<void> {
    if (this.wish === null || wishes.indexOf(wish) > wishes.indexOf(this.wish)) this.wish = wish
    if (!this.watch.active) await this.fulfil()
  }

  private async fulfil(): Promise<void> {
    const { wish, chat, watch } = this
    this.wish = null
    if (wish === null) return
    const isInBackground = wish === 'background'
    // After a request that has failed or stopped early, the user decides whether to go on.
    const isLeftAlone = this.outcome.status !== 'idle' || chat.state.isScrollUp
    if (isInBackground && (isLeftAlone || !(await this.isBehind()))) return
    const kind = wish === 'jump' ? 'jump' : 'newer'
    if (await watch.request({ kind }, { force: !isInBackground, isInBackground })) return
    if (watch.active) return this.ask(wish)
    if (isInBackground) return
    if (wish === 'jump') chat.announce({ name: 'scrollToLatest' })
    this.failedWish = wish
    this.outcome = { status: 'failed', isInBackground }
    this.show()
  }

  private async isBehind(): Promise<boolean> {
    const { hasMoreNewer } = await this.services.conversations.syncState(this.chat.conversation)
    return hasMoreNewer || this.isRecoveryNeeded
  }

  private follow(update: HistorySyncUpdate): void {
    if (update.kind !== 'older' && !update.active) {
      this.outcome = outcomeOfRequest(update, this.isRecoveryNeeded)
      if (this.outcome.status === 'failed') this.failedWish = update.kind
      if (update.page?.mode === 'jump') void this.arrive()
    }
    this.show()
    if (update.active) return
    if (update.kind === 'older') void this.settleIfFilled()
    void this.fulfil()
  }

  /** Clears `incomplete` if the user has filled the gap from its newer end, by loading older messages. */
  private async settleIfFilled(): Promise<void> {
    const { outcome } = this
    if (outcome.status !== 'incomplete' || (await this.isBehind()) || this.outcome !== outcome) return
    this.outcome = settled
    this.show()
  }

  private async arrive(): Promise<void> {
    await this.timeline.readNewest()
    this.chat.announce({ name: 'scrollToLatest' })
  }
}
