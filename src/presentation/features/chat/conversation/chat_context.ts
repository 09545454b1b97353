import type { Observable, TeardownLogic } from 'rxjs'
import type { Failure } from '@/core/errors/failure'
import type { Conversation } from '@/domain/chat/chats/conversation'
import type { PrivateMessageEffect, PrivateMessageState } from '../private_message_state'

/** Whether an event is about the conversation. */
export const isOfConversation = (
  { accountId, peerId }: Conversation,
  { forUserId, peerUserId }: { readonly forUserId: string; readonly peerUserId: string },
): boolean => forUserId === accountId && peerUserId === peerId

/** What all parts of an open chat share. Nothing changes any more once it is closed. */
export interface ChatContext {
  readonly conversation: Conversation
  readonly state: PrivateMessageState
  /** Emits every new state, but not the current one. */
  readonly changes: Observable<PrivateMessageState>
  readonly isClosed: boolean
  patch(changes: Partial<PrivateMessageState>): void
  announce(effect: PrivateMessageEffect): void
  /** Shows a failure, or another notice, as a toast. */
  tell(failure: Pick<Failure, 'messageKey'>): void
  /** Registers a subscription or clean-up function, which is ended or called when the chat is closed. */
  own(resource: TeardownLogic): void
  /**
   * Starts a request. The returned function tells, after each `await`, whether the chat is still open and no newer
   * request of that name has started.
   */
  begin(request: string): () => boolean
}
