import { useEffect } from 'react'
import { EMPTY, startWith, switchMap, timer } from 'rxjs'
import { PresenceCacheFactory } from '@/application/presence/presence_cache_factory'
import { EventGateService } from '@/application/socket/event_gate'
import { AccountContext } from '@/core/context/account_context'
import type { UserState } from '@/domain/presence/user_state'
import { useIsInFront } from '@/platform/navigation/use_is_in_front'
import { useService } from '@/platform/service_locator/use_service'
import { useAccountId } from '../account/use_account_id'
import { useUserState } from './use_user_state'

/**
 * `useUserState` for a page that is about one user. Also asks the service, when the page comes into sight and whenever
 * the connection is back, because live events do not tell of earlier blocks or of deleted accounts.
 */
export function useFreshUserState(userId: string): UserState | null {
  const presence = useService(PresenceCacheFactory)
  const gate = useService(EventGateService)
  const accountId = useAccountId()
  const isInFront = useIsInFront()
  const peerId = userId.toLowerCase()
  const isOther = peerId !== accountId?.toLowerCase()
  useEffect(() => {
    if (!accountId || !isInFront || !isOther) return
    const cache = presence.forAccount(accountId)
    const subscription = AccountContext.run(accountId, () => gate.stateStream)
      .pipe(
        startWith('open'),
        // Waits until the cache allows asking for this user again.
        switchMap((state) => (state === 'open' ? timer(cache.refreshDelay(peerId)) : EMPTY)),
      )
      .subscribe(() => void cache.refresh([peerId]))
    return () => subscription.unsubscribe()
  }, [presence, gate, accountId, isInFront, isOther, peerId])
  return useUserState(userId)
}
