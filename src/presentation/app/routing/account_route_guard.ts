import type { AuthStateManager } from '@/application/account/auth_state_manager'
import type { AppNavigator } from '@/platform/navigation/navigator'
import { SnackBarHelper } from '@/presentation/shared/feedback/snack_bar_helper'
import { ToastHelper } from '@/presentation/shared/feedback/toast_helper'
import type { AccountNavigationReadiness } from './account_navigation_readiness'

/**
 * When another account becomes current, closes all pages and messages of the old one, so that only the new home page
 * remains. Does so at once, because a moment later the new account may have opened a page of its own. Returns a
 * function that ends this.
 */
export function guardAccountRoutes(
  accounts: Pick<AuthStateManager, 'currentUserId' | 'authStateStream'>,
  navigator: AppNavigator,
  readiness: AccountNavigationReadiness,
): () => void {
  readiness.begin(accounts.currentUserId)
  const subscription = accounts.authStateStream.subscribe(() => {
    if (!readiness.begin(accounts.currentUserId)) return
    ToastHelper.dismiss()
    SnackBarHelper.dismiss()
    navigator.popToFirst()
  })
  return () => subscription.unsubscribe()
}
