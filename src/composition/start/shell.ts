import { AccountHooks } from '@/application/account/account_hooks'
import { LaterSubsystems, type Subsystem } from '@/composition/subsystem'
import { AppLifecycle } from '@/platform/lifecycle/app_lifecycle'
import { Preferences } from '@/platform/preferences/preferences'
import { DrawerEntries } from '@/presentation/app/navigation/drawer_entries'
import { HomeTabs } from '@/presentation/app/pages/home_tabs'
import { AccountNavigationReadiness } from '@/presentation/app/routing/account_navigation_readiness'
import { StartupTasks } from './startup_tasks'

/** The frame around all features: the drawer, the tabs, and when an account's pages may be opened. */
export const shell: Subsystem = {
  register(services) {
    services.addClass(AccountNavigationReadiness, Preferences)
    services.addClass(DrawerEntries)
    services.addClass(HomeTabs)
  },

  start(get) {
    // Starts the later subsystems before an account signs out, because they, too, have to forget the account.
    get(AccountHooks).loggingOut.push(() => get(LaterSubsystems).begin())
    get(AppLifecycle).resumed$.subscribe(() => get(StartupTasks).runOnResume())
  },
}
