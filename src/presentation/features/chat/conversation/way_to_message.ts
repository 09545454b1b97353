import type { PrivateMessageViewModel } from '../models/private_message_view_model'
import type { ChatContext } from './chat_context'
import type { OlderHistory } from './older_history'

/** So many pages are gone through for a message that can also be shown by itself. */
const manyPages = 60

/** More messages than fit on a screen. */
const screenful = 30

/** The message is in the list now; or it stands too far back; or the user has gone elsewhere meanwhile. */
export type Arrival = PrivateMessageViewModel | 'tooFar' | 'left'

/**
 * The way to a message that may stand far back. The list can go only where it has rows, so all that lies between is
 * brought first. One way is gone at a time: the next one ends it.
 */
export class WayToMessage {
  constructor(
    private readonly chat: ChatContext,
    private readonly older: Pick<OlderHistory, 'load'>,
  ) {}

  async find(
    isMeant: (message: PrivateMessageViewModel) => boolean,
    mostPages = manyPages,
  ): Promise<Arrival> {
    const { chat } = this
    const wanted = chat.begin('way')
    chat.patch({ isOnWay: true })
    for (let page = 0; page < mostPages && !this.hasRoomFor(isMeant); page++) {
      const oldest = chat.state.messages.at(-1)
      await this.older.load()
      if (!wanted()) return 'left'
      if (chat.state.messages.at(-1) === oldest) break
    }
    this.rest()
    return chat.state.messages.find(isMeant) ?? 'tooFar'
  }

  /** What stands above the message is in sight with it. */
  private hasRoomFor(isMeant: (message: PrivateMessageViewModel) => boolean): boolean {
    const { messages, olderHistory } = this.chat.state
    const place = messages.findIndex(isMeant)
    return place >= 0 && (place + screenful < messages.length || olderHistory === 'complete')
  }

  /** The user goes elsewhere. */
  leave(): void {
    this.chat.begin('way')
    this.rest()
  }

  private rest(): void {
    this.chat.patch({ isOnWay: false })
  }
}
