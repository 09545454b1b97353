import { coversHistory } from '@/domain/chat/history/conversation_sync_state'
import { MessagePosition } from '@/domain/chat/messages/message_position'
import type { PrivateMessageViewModel } from '../models/private_message_view_model'
import type { ChatContext } from './chat_context'
import type { ChatServices } from './chat_services'

type Runs = readonly (readonly PrivateMessageViewModel[])[]

/**
 * Which messages on screen the user sees for the first time: ordinary ones by their runs, as one receipt can stand for
 * all that lies between two of them; timed ones each for itself, once it can be read, as its time runs from there. A
 * timed file is seen when it is opened.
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

/** Nobody will ever read a damaged one. The others may only wait for their key. */
const isTimedText = ({ ttlSeconds, type, decryptionStatus: status }: PrivateMessageViewModel) =>
  (ttlSeconds ?? 0) > 0 && type === 'text' && (status === 'success' || status === 'corrupted')

/** Notes what the user has seen; the peer hears of it from there. */
export class SeenReceipts {
  private runs: Runs = []
  /** By the server's ids: the list reports again and again what is on screen. */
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
      // Reported already. The next look at the messages tries again.
    } finally {
      for (const messageId of news) this.underWay.delete(messageId)
    }
  }

  /** Between two messages with a hole between them there may be some that nobody has seen. */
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
