import { MessagePosition } from '@/domain/value_objects/message_position'

/** Messages of one conversation that go: replies must not quote them any more. */
export interface ChatReplyRemoval {
  readonly peerUserId: string
  readonly messageIds: ReadonlySet<string>
  /** Everything up to this message goes as well. */
  readonly boundary: string | null
  /** So does what the server does not know yet. */
  readonly includesUnsent: boolean
}

/** A removal that is under way. */
export interface ReplyRemovalBatch {
  readonly accountId: string
  readonly candidates: readonly ChatReplyRemoval[]
  /** What was removed in the end: nothing when it failed. */
  readonly committed: Promise<readonly ChatReplyRemoval[]>
}

export function removesReplyTo(removal: ChatReplyRemoval, messageId: string | null): boolean {
  if (!messageId) return removal.includesUnsent
  if (removal.messageIds.has(messageId)) return true
  const position = MessagePosition.keyOrNull(messageId)
  const boundary = MessagePosition.keyOrNull(removal.boundary)
  return position !== null && boundary !== null && MessagePosition.compareKeys(position, boundary) <= 0
}
