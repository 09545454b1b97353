import { MessagePosition } from '@/domain/chat/messages/message_position'
import type { PrivateMessage } from '@/domain/chat/messages/private_message'
import { equalValues } from '@/platform/bloc/equal_values'
import type { MessageFilesCubit } from '@/presentation/shared/messages/message_files_cubit'
import { type PrivateMessageViewModel, toPrivateMessageViewModel } from '../models/private_message_view_model'
import type { PrivateMessageState } from '../private_message_state'
import type { ChatContext } from './chat_context'
import type { ChatServices } from './chat_services'
import { QuotedMessages } from './quoted_messages'
import { findFirstBefore, type MessageChange, withChanges } from './timeline_order'

const secondTryAfter = 1_000

/**
 * The messages on screen follow the database. Whoever stores, sends, sees, edits or deletes a message, or ends its
 * time, need not tell the chat: it hears of each commit and reads the few messages that this has touched.
 *
 * From the newest message to the oldest one on screen there is every message that this device has, or it is on its way.
 */
export class Timeline {
  private readonly shown = new Map<number, PrivateMessageViewModel>()
  private isOpen = false
  /** Those that have changed where nothing is shown. A page that was read before the change can still bring them. */
  private readonly changedElsewhere = new Set<number>()

  /** The database answers in order: of two readings of a message, the one that began later tells how it is. */
  private readings = 0
  /** The latest reading of each message, also of those that have gone. */
  private readonly readAs = new Map<number, number>()
  /** What stands before this message of the server's is left out: something is missing there. */
  private gap: { readonly reading: number; readonly before: string | null } = { reading: 0, before: null }

  private readonly revealed = new Set<number>()
  private readonly quotes: QuotedMessages

  constructor(
    private readonly chat: ChatContext,
    private readonly files: Pick<MessageFilesCubit, 'show'>,
    private readonly services: Pick<ChatServices, 'messages' | 'decryption' | 'conversations'>,
    /** Messages have come, changed or gone. */
    private readonly onChanged: () => void,
  ) {
    this.quotes = new QuotedMessages(chat, services)
    chat.own(services.messages.changedIds.subscribe((localIds) => this.follow(localIds)))
  }

  /** Shows the newest messages, down to the first place where some are missing. */
  async readNewest(): Promise<void> {
    const reading = this.beginReading()
    const { conversation } = this.chat
    const [page, { gapBefore }] = await Promise.all([
      this.services.messages.getMessages(conversation),
      this.services.conversations.syncState(conversation),
    ])
    this.apply(reading, { found: await this.open(page), gapBefore })
    this.isOpen = true
    await this.readAgain([...this.changedElsewhere])
  }

  /** To be called before the database is asked for a page. */
  beginReading(): number {
    return ++this.readings
  }

  /** Adds what stands before the oldest message on screen, unless that is another one by then. */
  async addPage(
    reading: number,
    page: readonly PrivateMessage[],
    oldest: PrivateMessageViewModel,
  ): Promise<void> {
    const found = await this.open(page)
    if (this.chat.state.messages.at(-1)?.localId !== oldest.localId) return
    this.apply(reading, { found, gapBefore: null })
    await this.readAgain(found.map(({ localId }) => localId).filter((id) => this.changedElsewhere.has(id)))
  }

  /** There is nothing before the oldest message on screen, so what has changed there belongs to it. */
  reachBeginning(): Promise<void> {
    return this.readAgain([...this.changedElsewhere])
  }

  /** The user has opened an own timed file. */
  reveal(localId: number): Promise<void> {
    this.revealed.add(localId)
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
    const reading = this.beginReading()
    const { conversation } = this.chat
    const mayBeNew = [...asked].some((localId) => !this.shown.has(localId))
    const [stored, state] = await Promise.all([
      this.services.messages.getVisible(conversation, asked),
      mayBeNew ? this.services.conversations.syncState(conversation) : null,
    ])
    const gone = new Set(asked)
    for (const { id } of stored) gone.delete(id ?? 0)
    const here = stored.filter((message) => this.belongsHere(message))
    this.apply(reading, { found: await this.open(here), gone, gapBefore: state?.gapBefore })
    const replies = this.quotes.repliesTo(asked, stored)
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

  private async open(stored: readonly PrivateMessage[]): Promise<PrivateMessageViewModel[]> {
    if (stored.length === 0) return []
    const [opened, quoted] = await Promise.all([
      this.services.decryption.call(stored),
      this.quotes.find(stored),
    ])
    const messages = opened.map((result) => {
      const localId = result.message.id ?? 0
      const isRevealed = this.revealed.has(localId)
      return toPrivateMessageViewModel(result, { isRevealed, quoted: quoted.get(localId) })
    })
    const withFiles = opened.filter((_, index) => messages[index]?.media)
    if (withFiles.length > 0) void this.files.show(withFiles)
    return messages
  }

  private apply(
    reading: number,
    {
      found,
      gone = new Set(),
      gapBefore,
    }: {
      found: readonly PrivateMessageViewModel[]
      gone?: ReadonlySet<number>
      /** Absent when nobody has looked for a gap. */
      gapBefore?: string | null
    },
  ): void {
    const { chat, shown } = this
    if (chat.isClosed) return
    const isNews = (localId: number) => (this.readAs.get(localId) ?? 0) < reading
    const changes: MessageChange[] = []
    for (const to of found.filter(({ localId }) => isNews(localId))) {
      const from = shown.get(to.localId)
      this.readAs.set(to.localId, reading)
      if (equalValues(from, to)) continue
      changes.push({ from, to })
      shown.set(to.localId, to)
    }
    const left = new Set([...gone].filter(isNews))
    for (const localId of left) {
      const from = shown.get(localId)
      this.readAs.set(localId, reading)
      if (from && shown.delete(localId)) changes.push({ from })
    }
    if (gapBefore !== undefined && reading > this.gap.reading) this.gap = { reading, before: gapBefore }
    this.show(withChanges(chat.state.messages, changes), { left, start: this.gap.before })
    if (changes.length > 0) this.onChanged()
  }

  private show(
    changed: PrivateMessageState['messages'],
    { left, start }: { left: ReadonlySet<number>; start: string | null },
  ): void {
    const { chat, shown } = this
    const end = start === null ? changed.length : findFirstBefore(changed, start)
    const isCut = end < changed.length
    const messages = isCut ? changed.slice(0, end) : changed
    if (isCut) for (const { localId } of changed.slice(end)) shown.delete(localId)

    const { messages: before, replyingToMessage: reply, editing } = chat.state
    chat.patch({
      messages,
      ...(isCut && { olderHistory: 'more' }),
      replyingToMessage: reply && (left.has(reply.localId) ? null : (shown.get(reply.localId) ?? reply)),
      editing: editing && left.has(editing.message.localId) ? null : editing,
    })
    // All that was on screen has gone, but there may be more before it.
    if (before.length > 0 && messages.length === 0) {
      this.isOpen = false
      void this.readNewest()
    }
  }
}
