import { coversHistory } from '@/domain/chat/history/conversation_sync_state'
import { MessagePosition } from '@/domain/chat/messages/message_position'
import type { PrivateMessageViewModel } from '../models/private_message_view_model'
import type { ChatContext } from './chat_context'
import type { ChatServices } from './chat_services'

type Runs = readonly (readonly PrivateMessageViewModel[])[]

/**
 * Returns which messages on screen the user sees for the first time.
 * - `ordinary`: messages without a timer, as one list for each run of neighbours, because one receipt can cover a
 *   range.
 * - `timed`: timed texts that can be read, or never will be. Each gets a receipt of its own, because this starts its
 *   timer. Timed files are not included: they count as seen when the user opens them.
 */
export function unseenMessages(runs: Runs): { ordinary: string[][]; timed: string[] } {
  const unseen = runs.map((run) =>
    run.filter(({ isMine, seenAt, messageId }) => !isMine && !seenAt && messageId),
  )
  const idsOf = (messages: readonly PrivateMessageViewModel[]) =>
    messages.map(({ messageId }) => messageId ?? '')
  return {
    ordinary: unseen
      .map((run) => idsOf(run.filter(({ ttlSeconds }) => ttlSeconds === null)))
      .filter((run) => run.length > 0),
    timed: idsOf(unseen.flat().filter(isTimedText)),
  }
}

/** A corrupted text counts as seen, because it can never be decrypted. Other texts may only lack their key so far. */
const isTimedText = ({ ttlSeconds, type, decryptionStatus: status }: PrivateMessageViewModel) =>
  (ttlSeconds ?? 0) > 0 && type === 'text' && (status === 'success' || status === 'corrupted')

/** Stores which messages the user has seen. Another service sends the stored receipts. */
export class SeenReceipts {
  private runs: Runs = []
  /**
   * The ids of messages that are being stored as seen. The list reports them again meanwhile, which must have no
   * effect.
   */
  private readonly underWay = new Set<string>()

  constructor(
    private readonly chat: ChatContext,
    private readonly services: Pick<
      ChatServices,
      'conversations' | 'sendSeen' | 'presence' | 'lifecycle' | 'time'
    >,
  ) {
    chat.own(services.lifecycle.resumed$.subscribe(() => this.observe(this.runs)))
  }

  observe(runs: Runs): void {
    this.runs = runs
    const { lifecycle, presence } = this.services
    const { accountId, peerId } = this.chat.conversation
    if (this.chat.isClosed || !lifecycle.isVisible || !presence.isInFront(accountId, peerId)) return
    const { ordinary, timed } = unseenMessages(runs)
    for (const run of ordinary) void this.see(run, (messageIds) => this.seeRun(messageIds))
    for (const messageId of timed) void this.seeTimed(messageId)
  }

  seeTimed(messageId: string): Promise<void> {
    const { accountId, peerId: senderId } = this.chat.conversation
    return this.see([messageId], () => this.services.sendSeen.call(accountId, { senderId, messageId }))
  }

  private async see(
    messageIds: readonly string[],
    note: (messageIds: readonly string[]) => Promise<unknown>,
  ): Promise<void> {
    const news = messageIds.filter((messageId) => !this.underWay.has(messageId))
    if (news.length === 0) return
    for (const messageId of news) this.underWay.add(messageId)
    try {
      await note(news)
    } catch {
      // The error has already been reported. The next call of `observe` tries again.
    } finally {
      for (const messageId of news) this.underWay.delete(messageId)
    }
  }

  /** Stores a run as seen: as one range only if no messages are missing in it, because the user has not seen those. */
  private async seeRun(messageIds: readonly string[]): Promise<void> {
    const { conversation } = this.chat
    const { conversations, sendSeen, time } = this.services
    const sorted = messageIds.toSorted(MessagePosition.compare)
    const [first, last] = [sorted.at(0), sorted.at(-1)]
    if (first === undefined || last === undefined) return
    const isWhole =
      sorted.length > 1 && coversHistory(await conversations.syncState(conversation), last, first)
    for (const range of isWhole ? [sorted] : sorted.map((messageId) => [messageId])) {
      await sendSeen.observeOrdinary(conversation, range, time.now())
    }
  }
}
