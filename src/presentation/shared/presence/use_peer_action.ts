import { useEffect, useState } from 'react'
import { concat, filter, map, of, switchMap, timer } from 'rxjs'
import { DomainEventStream } from '@/application/abstractions/domain_event_stream'
import { readMessageActionType } from '@/domain/constants/message_action_type'
import { PrivateMessageActionReceivedEvent } from '@/domain/events/private_messages/receiving_events'
import { useService } from '@/platform/service_locator/use_service'
import { useAccountId } from '../account/use_account_id'
import type { PeerAction } from './message_action_status'

/** Whoever goes on says so again before it is over. */
const duration = 3000

/** What another user is doing in the conversation with this account; null most of the time. */
export function usePeerAction(peerId: string): PeerAction | null {
  const events = useService(DomainEventStream)
  const accountId = useAccountId()
  const [action, setAction] = useState<PeerAction | null>(null)
  useEffect(() => {
    const actions = events.on(PrivateMessageActionReceivedEvent).pipe(
      filter(({ forUserId, senderUserId }) => forUserId === accountId && senderUserId === peerId),
      map(({ type }) => (type.trim() === '' ? 'stop' : (readMessageActionType(type) ?? 'other'))),
      switchMap((type) =>
        type === 'stop' ? of(null) : concat(of(type), timer(duration).pipe(map(() => null))),
      ),
    )
    const subscription = actions.subscribe(setAction)
    return () => {
      subscription.unsubscribe()
      setAction(null)
    }
  }, [events, accountId, peerId])
  return action
}
