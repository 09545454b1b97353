import { AccountHooks } from '@/application/abstractions/account_hooks'
import { AuthStateManager } from '@/application/abstractions/auth_state_manager'
import { AppLifecycle } from '@/platform/lifecycle/app_lifecycle'
import { lazyViews } from '@/platform/navigation/lazy_view'
import { Preferences } from '@/platform/preferences/preferences'
import { AccountNavigationReadiness } from '@/presentation/app/routing/account_navigation_readiness'
import { StartupTasks } from './startup_tasks'
import { LaterSubsystems, type Subsystem } from './subsystem'

export const signedInPages = lazyViews(() => import('./pages/signed_in_pages'))

/** The frame around all features. */
export const shell: Subsystem = {
  register(services) {
    services.addClass(AccountNavigationReadiness, Preferences)
    // Most likely the first screen will be the home page: its code comes while the rest starts.
    if (services.get(Preferences).getString('last_user_id')) signedInPages.preload().catch(() => {})
  },

  async start(get) {
    // An account that leaves before everything has started must be forgotten by all the same.
    get(AccountHooks).loggingOut.push(() => get(LaterSubsystems).begin())
    get(AppLifecycle).resumed$.subscribe(() => get(StartupTasks).runOnResume())
    // Should they not come now, the first screen asks for them again.
    if (get(AuthStateManager).currentUserId) await signedInPages.preload().catch(() => {})
  },
}
