import { useEffect, useState } from 'react'
import { DomainEventStream } from '@/application/events/domain_event_stream'
import { useService } from '@/platform/service_locator/use_service'
import { useAccountId } from '../account/use_account_id'
import { type PeerAction, watchPeerAction } from './peer_action'

/** Returns what another user is doing in the conversation with this account, such as typing; null if nothing. */
export function usePeerAction(peerId: string): PeerAction | null {
  const events = useService(DomainEventStream)
  const accountId = useAccountId()
  const [action, setAction] = useState<PeerAction | null>(null)
  useEffect(() => {
    if (!accountId) return
    const subscription = watchPeerAction(events, { accountId, peerId }).subscribe(setAction)
    return () => {
      subscription.unsubscribe()
      setAction(null)
    }
  }, [events, accountId, peerId])
  return action
}
