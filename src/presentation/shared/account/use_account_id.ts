import { createContext, useContext } from 'react'
import { AuthStateManager } from '@/application/account/auth_state_manager'
import { useService } from '@/platform/service_locator/use_service'
import { useLatest } from '@/platform/streams/use_latest'

/** Stands around what is shown for another account of this device than the one on screen. */
export const OtherAccount = createContext<string | null>(null)

/** The account for which the view is there: the one on screen, as a rule; null when nobody is signed in. */
export function useAccountId(): string | null {
  const accounts = useService(AuthStateManager)
  const current = useLatest(accounts.authStateStream, () => accounts.currentUserId)
  return useContext(OtherAccount) ?? current
}
