import { Observable, Subject } from 'rxjs'
import type { ChatReplyRemoval, ReplyRemovalBatch } from '@/domain/entities/chat/chat_reply_removal'

/** Tells of removals before they begin, so that nobody sees a quotation of what is about to go. */
export class ReplyRemovals {
  private readonly underWay = new Set<ReplyRemovalBatch>()
  private readonly announced = new Subject<ReplyRemovalBatch>()

  readonly batches = new Observable<ReplyRemovalBatch>((listener) => {
    const told = [...this.underWay]
    listener.add(this.announced.subscribe(listener))
    for (const batch of told) listener.next(batch)
  })

  /** `remove` begins after everybody was told, and answers what it has removed. */
  async announce(
    accountId: string,
    candidates: readonly ChatReplyRemoval[],
    remove: () => Promise<readonly ChatReplyRemoval[]>,
  ): Promise<void> {
    const removal = Promise.resolve().then(remove)
    // Whoever has asked for the removal gets its error.
    const committed = removal.catch(() => [])
    const batch = { accountId, candidates, committed }
    if (candidates.length > 0) {
      this.underWay.add(batch)
      this.announced.next(batch)
    }
    try {
      await removal
    } finally {
      this.underWay.delete(batch)
    }
  }
}

export function removalOf(
  peerUserId: string,
  messageIds: readonly string[],
  boundary: string | null = null,
): ChatReplyRemoval {
  return { peerUserId, messageIds: new Set(messageIds), boundary, includesUnsent: false }
}
