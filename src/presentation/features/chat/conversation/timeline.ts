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
 * The messages on screen follow the database. Whoever stores, sends, sees, edits or deletes a message, or ends its
 * time, need not tell the chat: it hears of each commit and reads the few messages that this has touched.
 *
 * From the newest message to the oldest one on screen there is every message that this device has, or it is on its way.
 */
export class Timeline {
  private readonly shown: ShownMessages
  private isOpen = false
  /** Those that have changed where nothing is shown. A page that was read before the change can still bring them. */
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

  /** Told after each change of the conversation's messages, also of those that are not on screen. */
  get changes(): Observable<ShownChange> {
    return this.shown.changes
  }

  /** Shows the newest messages, down to the first place where some are missing. */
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

  /** To be called before the database is asked for a page. */
  beginReading(): number {
    return ++this.readings
  }

  /** Adds what stands before the oldest message on screen, unless that is another one by then. */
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

  /** There is nothing before the oldest message on screen, so what has changed there belongs to it. */
  reachBeginning(): Promise<void> {
    return this.readAgain([...this.changedElsewhere])
  }

  /** The user has opened an own timed file. */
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
      // Reported already. What has changed must not stay unseen.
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
      // The server has given it an earlier place than this device: others belong between them now.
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
      // Two people who write at once: the other one's message can have been the first, and yet come later.
      this.chat.state.olderHistory === 'complete' ||
      MessagePosition.compareHeads(message, oldest) > 0
    if (this.shown.has(localId) || (this.isOpen && isInReach)) return true
    this.changedElsewhere.add(localId)
    return false
  }
}
