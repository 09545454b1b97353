import type { ConversationHistoryWatch } from '@/application/chat/catching_up/conversation_history_sync'
import type { ChatContext } from './chat_context'
import type { ChatServices } from './chat_services'
import type { Timeline } from './timeline'
import { reachesBackTo } from './timeline_order'
import type { WayToMessage } from './way_to_message'

/** Counts the unread messages, leads to the first of them, and marks them as seen when the user skips them. */
export class UnreadMessages {
  constructor(
    private readonly chat: ChatContext,
    timeline: Pick<Timeline, 'changes'>,
    private readonly way: WayToMessage,
    private readonly watch: Pick<ConversationHistoryWatch, 'leapTo'>,
    private readonly services: {
      readonly messages: Pick<ChatServices['messages'], 'getFirstUnread' | 'getUnreadCount'>
    },
  ) {
    chat.own(timeline.changes.subscribe(() => this.count()))
  }

  readonly showFirst = async (): Promise<void> => {
    const { chat, way, services } = this
    const first = await services.messages.getFirstUnread(chat.conversation)
    if (!first) return chat.announce({ name: 'scrollToLatest' })
    // Searches without a page limit, so that the user misses no messages, and by position, because the message can be
    // deleted meanwhile.
    const found = await way.find(reachesBackTo(first.messageId), Number.POSITIVE_INFINITY)
    if (found === 'tooFar') chat.tell({ messageKey: 'chat.history_sync_needed' })
    else if (found !== 'left')
      chat.announce({ name: 'showMessage', localId: found.localId, as: 'firstUnread' })
  }

  /** Marks the unread messages up to the newest one here as seen, for the peer too, because the user skips them. */
  async skip(): Promise<void> {
    const newest = this.newestFromPeer
    if (newest?.messageId) await this.watch.leapTo(newest.messageId)
  }

  /**
   * To be called when the user has sent a message. If the user has seen the newest message of the peer (timed ones do
   * not count), and has not scrolled up, all unread ones before it count as seen.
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
    if (wanted()) chat.patch({ unreadCount })
  }
}
