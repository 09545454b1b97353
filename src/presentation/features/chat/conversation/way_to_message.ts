import { wait } from '@/platform/promises/wait'
import type { PrivateMessageViewModel } from '../models/private_message_view_model'
import type { ChatContext } from './chat_context'
import type { OlderHistory } from './older_history'

/** The most pages that are loaded to reach a message, unless the caller sets another limit. */
const manyPages = 60

/** In milliseconds: how long to wait for older messages above the wanted one, if this is in the list already. */
const patience = 300

/** More messages than fit on a screen. */
const screenful = 30

/**
 * The message, if it is in the list now; `tooFar` if it could not be loaded, for example because it is too far back;
 * `left` if the search was ended before.
 */
export type WayResult = PrivateMessageViewModel | 'tooFar' | 'left'

/**
 * Loads older messages to bring the wanted one into the list, because the list can scroll only to rows that it has.
 * Only one search runs at a time: the next one ends it.
 */
export class WayToMessage {
  constructor(
    private readonly chat: Pick<ChatContext, 'state' | 'patch' | 'begin'>,
    private readonly older: Pick<OlderHistory, 'load'>,
  ) {}

  async find(
    isMeant: (message: PrivateMessageViewModel) => boolean,
    mostPages = manyPages,
  ): Promise<WayResult> {
    const { chat } = this
    const wanted = chat.begin('way')
    chat.patch({ isOnWay: true })
    for (let page = 0; page < mostPages && !this.hasRoomFor(isMeant); page++) {
      const oldest = chat.state.messages.at(-1)
      const loaded = this.older.load()
      await (chat.state.messages.some(isMeant) ? Promise.race([loaded, wait(patience)]) : loaded)
      if (!wanted()) return 'left'
      if (chat.state.messages.at(-1) === oldest) break
    }
    this.rest()
    return chat.state.messages.find(isMeant) ?? 'tooFar'
  }

  /**
   * Whether the message is in the list, with enough older ones to fill the screen above it, or with all that there are.
   */
  private hasRoomFor(isMeant: (message: PrivateMessageViewModel) => boolean): boolean {
    const { messages, olderHistory } = this.chat.state
    const place = messages.findIndex(isMeant)
    return place >= 0 && (place + screenful < messages.length || olderHistory === 'complete')
  }

  /** Ends the search, for example because the user goes elsewhere. */
  leave(): void {
    this.chat.begin('way')
    this.rest()
  }

  private rest(): void {
    this.chat.patch({ isOnWay: false })
  }
}
