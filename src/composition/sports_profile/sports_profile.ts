import InboxOutlined from '@mui/icons-material/InboxOutlined'
import type { Subsystem } from '@/composition/subsystem'
import { DrawerEntries } from '@/presentation/app/navigation/drawer_entries'
import { SportsProfileRouteBuilder } from '@/presentation/features/sports_profile/routing/sports_profile_route_builder'

/** The profiles of coaches and athletes in a sport, and the requests by which they find each other. */
export const sportsProfile: Subsystem = {
  register(services) {
    const pages = services.onFirstUse(
      () => import('./sports_profile_pages'),
      () => import('./sports_profile_services'),
    )
    services.add(SportsProfileRouteBuilder, (get) =>
      pages.routes(get, 'buildProfile', 'buildSettings', 'buildRequests'),
    )
  },

  start(get) {
    get(DrawerEntries).add({
      place: 'requests',
      title: 'label.workspace_requests',
      icon: InboxOutlined,
      build: ({ accountId }) => get(SportsProfileRouteBuilder).buildRequests({ accountId }),
    })
  },
}
