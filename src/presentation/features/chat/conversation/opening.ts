import { firstValueFrom } from 'rxjs'
import type { ConversationHistoryWatch } from '@/application/chat/catching_up/conversation_history_sync'
import type { ChatContext } from './chat_context'
import type { ChatServices } from './chat_services'
import type { ChatSettings } from './chat_settings'
import type { KeptPlace } from './kept_place'
import type { ReadingPlace } from './reading_place'
import type { Timeline } from './timeline'
import type { WayToMessage } from './way_to_message'

/** The most milliseconds that the chat waits for missing messages, and then again for those back to its last place. */
const patience = 2_000

const pause = () => new Promise<null>((resolve) => setTimeout(() => resolve(null), patience))

/** Opens the chat at its newest message, or where the user left it, so that it does not jump there later. */
export class Opening {
  private opening: Promise<void> | null = null

  constructor(
    private readonly chat: ChatContext,
    private readonly timeline: Pick<Timeline, 'readNewest'>,
    private readonly settings: Pick<ChatSettings, 'timer'>,
    private readonly place: Pick<KeptPlace, 'read'>,
    private readonly way: WayToMessage,
    private readonly watch: Pick<ConversationHistoryWatch, 'request'>,
    private readonly services: Pick<ChatServices, 'conversations' | 'messages'>,
  ) {}

  /** Opens the chat. Calls while it is opening get the same promise. */
  readonly open = ({ isAtNewest = false } = {}): Promise<void> => {
    this.opening ??= this.read(isAtNewest).finally(() => {
      this.opening = null
    })
    return this.opening
  }

  private async read(isAtNewest: boolean): Promise<void> {
    const { chat, timeline } = this
    chat.patch({ status: 'loading' })
    try {
      const [place] = await Promise.all([this.place.read(), timeline.readNewest(), this.settings.timer()])
      await this.waitForNewest()
      const openedAt = isAtNewest ? null : place && (await this.reach(place))
      chat.patch({ status: 'success', openedAt })
    } catch {
      // The repository has already reported the error.
      chat.patch({ status: 'failure' })
    }
  }

  /**
   * Waits a moment if new messages are missing here, or if there are no messages at all. Without a connection, the chat
   * shows at once what is on this device.
   */
  private async waitForNewest(): Promise<void> {
    const { chat, services } = this
    const isEmpty = chat.state.messages.length === 0
    const isLacking = services.conversations.watchHistoryRecoveryNeeded(chat.conversation)
    if (!isEmpty && !(await firstValueFrom(isLacking))) return
    await Promise.race([this.watch.request({ kind: 'catchup' }), pause()])
    await this.timeline.readNewest()
  }

  /** Loads the messages back to this place. Returns null if its message is gone, or cannot be reached in time. */
  private async reach(place: ReadingPlace): Promise<ReadingPlace | null> {
    const { chat, services, way } = this
    const [message] = await services.messages.getVisible(chat.conversation, [place.localId])
    if (!message) return null
    const found = await Promise.race([way.find(({ localId }) => localId === place.localId), pause()])
    if (found !== null) return typeof found === 'object' ? place : null
    way.leave()
    return null
  }
}
