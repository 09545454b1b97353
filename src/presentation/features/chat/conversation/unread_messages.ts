import { BehaviorSubject } from 'rxjs'
import type { ConversationHistoryWatch } from '@/application/chat/catching_up/conversation_history_sync'
import { MessagePosition } from '@/domain/chat/messages/message_position'
import type { UnreadMessage } from '@/domain/chat/messages/private_message_repository'
import type { ChatContext } from './chat_context'
import type { ChatServices } from './chat_services'
import type { Timeline } from './timeline'
import type { WayToMessage } from './way_to_message'

/** What the user has not seen yet: how much it is, where it begins, and that the user has done with it. */
export class UnreadMessages {
  /** The oldest of them. */
  private readonly first = new BehaviorSubject<UnreadMessage | null>(null)
  readonly changes = this.first.asObservable()

  constructor(
    private readonly chat: ChatContext,
    private readonly timeline: Pick<Timeline, 'changes' | 'gapBefore'>,
    private readonly way: WayToMessage,
    private readonly watch: Pick<ConversationHistoryWatch, 'leapTo'>,
    private readonly services: Pick<ChatServices, 'messages'>,
  ) {
    chat.own(timeline.changes.subscribe(() => this.count()))
    chat.own(() => this.first.complete())
  }

  /** The list ends after the first of them: the device has leapt over what lies between. */
  get isLeaptOver(): boolean {
    const { first, timeline } = this
    return (
      first.value !== null &&
      timeline.gapBefore !== null &&
      MessagePosition.compare(first.value.messageId, timeline.gapBefore) < 0
    )
  }

  readonly showFirst = async (): Promise<void> => {
    const { chat, way, services } = this
    const first = await services.messages.getFirstUnread(chat.conversation)
    if (!first) return chat.announce({ name: 'scrollToLatest' })
    const found = await way.find(({ localId }) => localId === first.localId)
    const shown = found === 'tooFar' ? chat.state.messages.at(-1) : found
    if (shown && shown !== 'left')
      chat.announce({ name: 'showMessage', localId: shown.localId, as: 'firstUnread' })
  }

  /** The user leaps over them, to the newest message: they count as seen, for the peer too. */
  async skip(): Promise<void> {
    const newest = this.newestFromPeer
    if (newest?.messageId) await this.watch.leapTo(newest.messageId)
  }

  /**
   * The user has written something and sees that now. Whoever answers the newest message, and does not go back first, has
   * done with what stands before it.
   */
  async answer(): Promise<void> {
    const { isScrollUp, unreadCount } = this.chat.state
    this.way.leave()
    if (unreadCount > 0 && !isScrollUp && this.newestFromPeer?.seenAt) await this.skip()
  }

  private get newestFromPeer() {
    return this.chat.state.messages.find(
      ({ isMine, messageId, ttlSeconds }) => !isMine && messageId !== null && ttlSeconds === null,
    )
  }

  private async count(): Promise<void> {
    const { chat, services } = this
    const wanted = chat.begin('countUnread')
    const unreadCount = await services.messages.getUnreadCount(chat.conversation)
    const first = unreadCount === 0 ? null : await services.messages.getFirstUnread(chat.conversation)
    if (!wanted()) return
    chat.patch({ unreadCount })
    this.first.next(first)
  }
}
