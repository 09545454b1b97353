import type { ConversationHistoryWatch } from '@/application/chat/catching_up/conversation_history_sync'
import type { LoadedHistoryPage } from '@/application/chat/catching_up/history_pages'
import type { ActiveHistoryRequest, HistorySyncUpdate } from '@/application/chat/catching_up/history_update'
import type { NewerHistoryStatus } from '../private_message_state'
import type { ChatContext } from './chat_context'
import type { ChatServices } from './chat_services'
import type { Timeline } from './timeline'
import type { UnreadMessages } from './unread_messages'

/** Why newer messages are wanted, the more urgent the later: nobody has asked, the user has, or wants to leap there. */
const wishes = ['background', 'newer', 'jump'] as const
type Wish = (typeof wishes)[number]

/** What the last request has left behind. */
interface Outcome {
  readonly status: 'idle' | 'incomplete' | 'failed'
  readonly isInBackground: boolean
}

const settled: Outcome = { status: 'idle', isInBackground: true }

export function outcomeOf(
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
  // The server gave up looking: whether that is a fault depends on whether there is something to be found.
  if (failed || (page?.scanIncomplete && !isRecoveryNeeded)) return { status: 'failed', isInBackground }
  const hasMore = page?.scanIncomplete || (page?.mode === 'forward' && page.hasMore)
  return { status: hasMore ? 'incomplete' : 'idle', isInBackground }
}

/** What the user should know of it: not each look whether there is something new, nor that it has failed. */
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

  /** The user goes on reading where that has ended. */
  readonly loadNewer = (): Promise<void> => this.ask('newer')

  readonly retry = (): Promise<void> => this.ask(this.failedWish)

  /** The user looks at the newest messages that are here. */
  readonly reachEdge = (): Promise<void> => this.ask('background')

  /** The user leaps over all that is unread. */
  readonly jump = async (): Promise<void> => {
    await this.unread.skip()
    await this.goToLatest()
  }

  readonly goToLatest = async (): Promise<void> => {
    this.show()
    if (await this.isBehind()) await this.ask('jump')
    else this.chat.announce({ name: 'scrollToLatest' })
  }

  /** To be called when the user has scrolled. */
  show(): void {
    const { outcome, isRecoveryNeeded, watch, chat } = this
    const { isScrollUp } = chat.state
    const facts = { outcome, isRecoveryNeeded, isScrollUp, active: watch.active }
    chat.patch({ newerHistory: newerHistoryToShow(facts) })
  }

  /** While something else is fetched, the most urgent wish waits. */
  private async ask(wish: Wish): Promise<void> {
    if (this.wish === null || wishes.indexOf(wish) > wishes.indexOf(this.wish)) this.wish = wish
    if (!this.watch.active) await this.fulfil()
  }

  private async fulfil(): Promise<void> {
    const { wish, chat, watch } = this
    this.wish = null
    if (wish === null) return
    const isInBackground = wish === 'background'
    // What has been left incomplete, or has failed, is the user's to decide.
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
      this.outcome = outcomeOf(update, this.isRecoveryNeeded)
      if (this.outcome.status === 'failed') this.failedWish = update.kind
      if (update.page?.mode === 'jump') void this.arrive()
    }
    this.show()
    if (update.active) return
    if (update.kind === 'older') void this.settleIfFilled()
    void this.fulfil()
  }

  /** Whoever reads on from below can close the gap before anybody has asked for what is newer. */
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
