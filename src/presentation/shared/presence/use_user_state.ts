import { useCallback, useMemo } from 'react'
import { filter } from 'rxjs'
import { DomainEventStream } from '@/application/events/domain_event_stream'
import { PresenceCacheFactory } from '@/application/presence/presence_cache_factory'
import { UserPresenceChangedEvent } from '@/domain/presence/user_presence_changed_event'
import type { UserState } from '@/domain/presence/user_state'
import { useWhileInSight } from '@/platform/navigation/in_sight'
import { useService } from '@/platform/service_locator/use_service'
import { useLatest } from '@/platform/streams/use_latest'
import { useAccountId } from '../account/use_account_id'

/** In milliseconds. A user whose row only scrolls by is not worth a request to the service. */
const passing = 200

/** Returns what is known of another user, such as whether they are online. Updated live while the view is in sight. */
export function useUserState(userId: string): UserState | null {
  const presence = useService(PresenceCacheFactory)
  const events = useService(DomainEventStream)
  const accountId = useAccountId()
  const peerId = userId.toLowerCase()
  const watch = useCallback(() => {
    let stop = () => {}
    const start = setTimeout(() => {
      if (accountId && peerId && peerId !== accountId.toLowerCase()) stop = presence.watch(accountId, peerId)
    }, passing)
    return () => {
      clearTimeout(start)
      stop()
    }
  }, [presence, accountId, peerId])
  useWhileInSight(watch)
  const changes = useMemo(
    () =>
      events
        .on(UserPresenceChangedEvent)
        .pipe(filter((event) => event.forUserId === accountId && event.userId === peerId)),
    [events, accountId, peerId],
  )
  return useLatest(changes, () => (accountId ? presence.forAccount(accountId).get(peerId) : null))
}
