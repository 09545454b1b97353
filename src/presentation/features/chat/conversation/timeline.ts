import { merge, type Observable } from 'rxjs'
import { MessagePosition } from '@/domain/chat/messages/message_position'
import type { PrivateMessage } from '@/domain/chat/messages/private_message'
import type { PrivateMessageViewModel } from '../models/private_message_view_model'
import type { ChatContext } from './chat_context'
import type { ChatServices } from './chat_services'
import type { OpenedMessages } from './opened_messages'
import { type ShownChange, ShownMessages } from './shown_messages'

const secondTryAfter = 1_000

/**
 * Keeps the messages on screen in step with the database. Code that stores, edits or deletes messages need not tell the
 * chat: the timeline is notified of each commit, and reads the few messages that were touched.
 *
 * The list has no holes: every message on this device that is newer than the oldest one on screen is shown, or is being
 * read.
 */
export class Timeline {
  private readonly shown: ShownMessages
  private isOpen = false
  /**
   * The local ids of changed messages that are not in the list. A page that was read before the change can still add
   * them, in their old version.
   */
  private readonly changedElsewhere = new Set<number>()
  private readings = 0

  constructor(
    private readonly chat: ChatContext,
    private readonly opened: OpenedMessages,
    private readonly services: Pick<ChatServices, 'messages' | 'conversations'>,
  ) {
    this.shown = new ShownMessages(chat)
    const changes = merge(services.messages.changedIds, opened.openedLater)
    chat.own(changes.subscribe((localIds) => this.follow(localIds)))
  }

  /**
   * Emits after changes of the conversation's messages, even if they are not on screen, and also after changes in other
   * conversations.
   */
  get changes(): Observable<ShownChange> {
    return this.shown.changes
  }

  /** Shows the newest messages, down to the first gap. */
  async readNewest(): Promise<void> {
    const number = this.beginReading()
    const { conversation } = this.chat
    const [page, { gapBefore }] = await Promise.all([
      this.services.messages.getMessages(conversation),
      this.services.conversations.syncState(conversation),
    ])
    this.shown.apply({ number, found: await this.opened.open(page), gapBefore })
    this.isOpen = true
    await this.readAgain([...this.changedElsewhere])
  }

  /** Returns the number of a new reading. To be called before the database is asked for a page. */
  beginReading(): number {
    return ++this.readings
  }

  /** Adds a page of older messages, unless `oldest` is no longer the oldest message on screen. */
  async addPage(
    number: number,
    page: readonly PrivateMessage[],
    oldest: PrivateMessageViewModel,
  ): Promise<void> {
    const found = await this.opened.open(page)
    if (this.chat.state.messages.at(-1)?.localId !== oldest.localId) return
    this.shown.apply({ number, found, gapBefore: null })
    await this.readAgain(found.map(({ localId }) => localId).filter((id) => this.changedElsewhere.has(id)))
  }

  /**
   * To be called when there are no older messages to load: changed messages that were too old for the list now belong
   * to it.
   */
  reachBeginning(): Promise<void> {
    return this.readAgain([...this.changedElsewhere])
  }

  /** Uncovers an own timed file that the user has opened. */
  reveal(localId: number): Promise<void> {
    this.opened.reveal(localId)
    return this.refresh(new Set([localId]))
  }

  private async readAgain(localIds: readonly number[]): Promise<void> {
    for (const localId of localIds) this.changedElsewhere.delete(localId)
    if (localIds.length > 0) await this.refresh(new Set(localIds))
  }

  private async follow(localIds: ReadonlySet<number>): Promise<void> {
    try {
      await this.refresh(localIds)
    } catch {
      // The error has already been reported. Without a retry, the list would miss the change.
      if (!this.chat.isClosed) setTimeout(() => this.follow(localIds), secondTryAfter)
    }
  }

  private async refresh(asked: ReadonlySet<number>): Promise<void> {
    const number = this.beginReading()
    const { conversation } = this.chat
    const mayBeNew = [...asked].some((localId) => !this.shown.has(localId))
    const [stored, state] = await Promise.all([
      this.services.messages.getVisible(conversation, asked),
      mayBeNew ? this.services.conversations.syncState(conversation) : null,
    ])
    const gone = new Set(asked)
    for (const { id } of stored) gone.delete(id ?? 0)
    const here = stored.filter((message) => this.belongsHere(message))
    const found = await this.opened.open(here)
    const oldest = this.chat.state.messages.at(-1)
    this.shown.apply({ number, found, gone, gapBefore: state?.gapBefore })
    if (here.length < stored.length) this.shown.changes.next({ gone: new Set(), isCut: false })
    const oldestNow = this.chat.state.messages.at(-1)
    if (oldest && oldestNow && MessagePosition.compareHeads(oldestNow, oldest) < 0) {
      // For example, the server has placed the message further back than this device had. Others in between belong here
      // now.
      await this.readAgain([...this.changedElsewhere])
    }
    if (oldest && this.chat.state.messages.length === 0) {
      // All that was on screen has gone, but there may be more before it.
      this.isOpen = false
      void this.readNewest()
    }
    const replies = this.opened.repliesTo(asked, stored)
    if (replies.size > 0) await this.refresh(replies)
  }

  private belongsHere(message: PrivateMessage): boolean {
    const localId = message.id ?? 0
    const oldest = this.chat.state.messages.at(-1)
    const isInReach =
      !oldest ||
      // If both people write at once, the peer's message can be the first one of the chat, and yet arrive later.
      this.chat.state.olderHistory === 'complete' ||
      MessagePosition.compareHeads(message, oldest) > 0
    if (this.shown.has(localId) || (this.isOpen && isInReach)) return true
    this.changedElsewhere.add(localId)
    return false
  }
}
