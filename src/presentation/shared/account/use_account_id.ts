import { AuthStateManager } from '@/application/account/auth_state_manager'
import { useService } from '@/platform/service_locator/use_service'
import { useLatest } from '@/platform/streams/use_latest'

/** The account on screen; null when nobody is signed in. */
export function useAccountId(): string | null {
  const accounts = useService(AuthStateManager)
  return useLatest(accounts.authStateStream, () => accounts.currentUserId)
}
