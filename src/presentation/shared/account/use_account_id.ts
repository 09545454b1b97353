import { createContext, useContext } from 'react'
import { AuthStateManager } from '@/application/account/auth_state_manager'
import { useService } from '@/platform/service_locator/use_service'
import { useLatest } from '@/platform/streams/use_latest'

/** Tells views which account of this device they belong to, where that may not be the current one. */
export const OtherAccount = createContext<string | null>(null)

/** Returns the id of the account that the view belongs to, usually the current one; null when nobody is signed in. */
export function useAccountId(): string | null {
  const accounts = useService(AuthStateManager)
  const current = useLatest(accounts.authStateStream, () => accounts.currentUserId)
  return useContext(OtherAccount) ?? current
}
