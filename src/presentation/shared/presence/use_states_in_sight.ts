import { useCallback, useEffect } from 'react'
import { filter } from 'rxjs'
import { PresenceCacheFactory } from '@/application/presence/presence_cache_factory'
import { EventGateService } from '@/application/socket/event_gate'
import { AccountContext } from '@/core/context/account_context'
import { useIsInFront } from '@/platform/navigation/use_is_in_front'
import { useService } from '@/platform/service_locator/use_service'
import { useAccountId } from '../account/use_account_id'

/**
 * For lists whose rows use `useUserState`, which gets only live events: these do not tell of earlier blocks or of
 * deleted accounts. Returns a function that asks the service about the users of `findUserIds`. Call it when other rows
 * have come into sight; it is also called when the page comes into sight and on each new connection. `findUserIds` must
 * stay the same function.
 */
export function useStatesInSight(findUserIds: () => readonly string[]): () => void {
  const presence = useService(PresenceCacheFactory)
  const gate = useService(EventGateService)
  const accountId = useAccountId()
  const isInFront = useIsInFront()
  const ask = useCallback(() => {
    if (accountId && isInFront) void presence.forAccount(accountId).refresh(findUserIds())
  }, [presence, accountId, isInFront, findUserIds])
  useEffect(() => {
    if (!accountId) return
    ask()
    const states = AccountContext.run(accountId, () => gate.stateStream)
    const subscription = states.pipe(filter((state) => state === 'open')).subscribe(ask)
    return () => subscription.unsubscribe()
  }, [gate, accountId, ask])
  return ask
}
