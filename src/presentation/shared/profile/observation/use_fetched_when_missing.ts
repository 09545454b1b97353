import { useEffect } from 'react'
import { GetAndSyncProfileUseCase } from '@/application/profile/get_and_sync_profile_use_case'
import { useService } from '@/platform/service_locator/use_service'
import { useAccountId } from '@/presentation/shared/account/use_account_id'
import { useIsRefreshedByScope } from '../refresh/profile_refresh_scope'

/** Fetches a profile that is not stored yet, unless a `ProfileRefreshScope` around the view does so. */
export function useFetchedWhenMissing(userId: string, isMissing: boolean): void {
  const getAndSync = useService(GetAndSyncProfileUseCase)
  const accountId = useAccountId()
  const isRefreshed = useIsRefreshedByScope(userId)
  const isNeeded = isMissing && !isRefreshed
  useEffect(() => {
    if (!isNeeded || !accountId) return
    let isShown = true
    void getAndSync.call(accountId, { userId, isActive: () => isShown })
    return () => {
      isShown = false
    }
  }, [getAndSync, accountId, userId, isNeeded])
}
