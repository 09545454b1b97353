import { concat, filter, map, type Observable, of, switchMap, timer } from 'rxjs'
import type { DomainEventStream } from '@/application/events/domain_event_stream'
import type { Conversation } from '@/domain/chat/chats/conversation'
import { type MessageActionType, readMessageActionType } from '@/domain/chat/messages/message_action_type'
import { PrivateMessageActionReceivedEvent } from '@/domain/chat/messages/receiving_events'

/** What a peer is doing in a conversation right now; `other` for an action that this version does not know. */
export type PeerAction = Exclude<MessageActionType, 'stop'> | 'other'

/** In milliseconds. As long as the action goes on, the peer's device reports it again before this time is over. */
const duration = 3_000

/** Emits what the peer is doing, each time that their device reports it; null when it ends. */
export function watchPeerAction(
  events: DomainEventStream,
  { accountId, peerId }: Conversation,
): Observable<PeerAction | null> {
  return events.on(PrivateMessageActionReceivedEvent).pipe(
    filter(({ forUserId, senderUserId }) => forUserId === accountId && senderUserId === peerId),
    switchMap(({ type }) => concat(of(readPeerAction(type)), timer(duration).pipe(map(() => null)))),
  )
}

function readPeerAction(text: string): PeerAction | null {
  if (text.trim() === '') return null
  const type = readMessageActionType(text) ?? 'other'
  return type === 'stop' ? null : type
}
