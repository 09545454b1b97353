import type { PrivateMessage } from '@/domain/entities/private_messages/private_message'
import { equalValues } from '@/platform/bloc/equal_values'
import type { MessageFilesCubit } from '@/presentation/shared/message_files/message_files_cubit'
import { type PrivateMessageViewModel, toPrivateMessageViewModel } from '../models/private_message_view_model'
import type { ChatContext } from './chat_context'
import type { ChatServices } from './chat_services'
import { QuotedMessages } from './quoted_messages'
import { compareMessages, findFirstBefore, type MessageChange, withChanges } from './timeline_order'

/** Of two readings of a message, the one with the higher number tells how it is: the database answers in order. */
interface Reading {
  readonly number: number
  /** The local ids that were asked for, if it was for single messages: those that are not found are gone. */
  readonly asked?: ReadonlySet<number>
}

/**
 * The messages on screen follow the database. Whoever stores, sends, sees, edits or deletes a message, or ends its
 * time, need not tell the chat: it hears of each commit and reads the few messages that this has touched.
 */
export class Timeline {
  private readonly shown = new Map<number, PrivateMessageViewModel>()
  /** The number of the latest reading of each message, also of those that have gone since. */
  private readonly readAs = new Map<number, number>()
  private readings = 0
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
    chat.own(services.messages.changedIds.subscribe((localIds) => this.refresh(localIds)))
  }

  /** To be called before the database is asked for a page. */
  beginReading(): Reading {
    return { number: ++this.readings }
  }

  /** Adds what stands before the oldest message on screen, unless that is another one by then. */
  async addPage(
    reading: Reading,
    page: readonly PrivateMessage[],
    oldest: PrivateMessageViewModel,
  ): Promise<void> {
    const messages = await this.open(page)
    if (this.chat.state.messages.at(-1)?.localId === oldest.localId) this.apply(reading, messages)
  }

  /** The newest messages, down to the first place where some are missing. */
  async readNewest(): Promise<void> {
    const reading = this.beginReading()
    const { conversation } = this.chat
    const [page, { gapBefore }] = await Promise.all([
      this.services.messages.getMessages(conversation),
      this.services.conversations.syncState(conversation),
    ])
    this.apply(reading, await this.open(page), gapBefore)
  }

  /** The user has opened an own timed file. */
  reveal(localId: number): Promise<void> {
    this.revealed.add(localId)
    return this.refresh(new Set([localId]))
  }

  private async refresh(asked: ReadonlySet<number>): Promise<void> {
    const reading = { ...this.beginReading(), asked }
    const { conversation } = this.chat
    const mayBeNew = [...asked].some((localId) => !this.shown.has(localId))
    const [found, state] = await Promise.all([
      this.services.messages.getVisible(conversation, asked),
      mayBeNew ? this.services.conversations.syncState(conversation) : null,
    ])
    this.apply(reading, await this.open(found), state?.gapBefore)
    const replies = this.quotes.repliesTo(asked, found)
    if (replies.size > 0) await this.refresh(replies)
  }

  private async open(found: readonly PrivateMessage[]): Promise<PrivateMessageViewModel[]> {
    if (found.length === 0) return []
    const [opened, quoted] = await Promise.all([
      this.services.decryption.call(found),
      this.quotes.find(found),
    ])
    const messages = opened.map((result) => {
      const localId = result.message.id ?? -1
      const isRevealed = this.revealed.has(localId)
      return toPrivateMessageViewModel(result, { isRevealed, quoted: quoted.get(localId) })
    })
    const withFiles = opened.filter((_, index) => messages[index]?.media)
    if (withFiles.length > 0) void this.files.show(withFiles)
    return messages
  }

  /** `start`: what stands before this message of the server's is left out, because something is missing there. */
  private apply(
    reading: Reading,
    found: readonly PrivateMessageViewModel[],
    start: string | null = null,
  ): void {
    const { chat, shown } = this
    if (chat.isClosed) return
    const { messages: before, replyingToMessage: reply, editing } = chat.state
    const gone = new Set(reading.asked)
    const changes: MessageChange[] = []
    const oldest = before.at(-1)
    for (const to of found) {
      gone.delete(to.localId)
      const from = shown.get(to.localId)
      // Whatever else has changed before the oldest one comes with the page that it stands on.
      const isInReach = from || !reading.asked || !oldest || compareMessages(to, oldest) < 0
      if (!this.isNews(reading, to) || !isInReach || equalValues(from, to)) continue
      changes.push({ from, to })
      shown.set(to.localId, to)
    }
    for (const localId of gone) {
      const from = shown.get(localId)
      if (!this.isNews(reading, { localId })) gone.delete(localId)
      else if (from && shown.delete(localId)) changes.push({ from })
    }

    const changed = withChanges(before, changes)
    const end = start === null ? changed.length : findFirstBefore(changed, start)
    for (const { localId } of changed.slice(end)) shown.delete(localId)
    const isCut = end < changed.length
    const messages = isCut ? changed.slice(0, end) : changed
    chat.patch({
      messages,
      ...(isCut && { olderHistory: 'more' }),
      replyingToMessage: reply && (gone.has(reply.localId) ? null : (shown.get(reply.localId) ?? reply)),
      editing: editing && gone.has(editing.message.localId) ? null : editing,
    })
    if (changes.length > 0) this.onChanged()
    // All that was on screen has gone, but there may be more before it.
    if (before.length > 0 && messages.length === 0) void this.readNewest()
  }

  private isNews({ number }: Reading, { localId }: Pick<PrivateMessageViewModel, 'localId'>): boolean {
    if ((this.readAs.get(localId) ?? 0) >= number) return false
    this.readAs.set(localId, number)
    return true
  }
}
