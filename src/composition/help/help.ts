import type { Subsystem } from '@/composition/subsystem'
import { AppNavigator } from '@/platform/navigation/navigator'
import { HelpRouteBuilder } from '@/presentation/features/help/routing/help_route_builder'

/** Requests for support, and reports about others. */
export const help: Subsystem = {
  register(services) {
    const pages = services.onFirstUse(
      () => import('./help_pages'),
      () => import('./help_services'),
    )
    services.add(HelpRouteBuilder, (get) => ({
      ...pages.routes(get, 'buildHelp'),
      openReport: (accountId, target) => {
        if (target.userId === accountId) return
        void get(AppNavigator).push(() => pages(({ buildReport }) => buildReport(get, accountId, target)))
      },
    }))
  },
}
