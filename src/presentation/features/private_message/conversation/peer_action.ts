import { concat, filter, map, of, switchMap, timer } from 'rxjs'
import { readMessageActionType } from '@/domain/constants/message_action_type'
import { PrivateMessageActionReceivedEvent } from '@/domain/events/private_messages/receiving_events'
import type { PrivateMessageState } from '../private_message_state'
import type { ChatContext } from './chat_context'
import type { ChatServices } from './chat_services'

const shownFor = 3_000

export function readPeerAction(text: string): PrivateMessageState['messageAction'] {
  if (text.trim() === '') return null
  const type = readMessageActionType(text) ?? 'other'
  return type === 'stop' ? null : type
}

/** Shows what the peer is doing, for as long as it goes on saying so. */
export function followPeerAction(chat: ChatContext, { events }: Pick<ChatServices, 'events'>): void {
  const { accountId, peerId } = chat.conversation
  const actions = events.on(PrivateMessageActionReceivedEvent).pipe(
    filter(({ forUserId, senderUserId }) => forUserId === accountId && senderUserId === peerId),
    switchMap(({ type }) => concat(of(readPeerAction(type)), timer(shownFor).pipe(map(() => null)))),
  )
  chat.own(actions.subscribe((messageAction) => chat.patch({ messageAction })))
}
