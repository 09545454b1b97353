import type { Subsystem } from '@/composition/subsystem'
import { ExploreRouteBuilder } from '@/presentation/features/explore/routing/explore_route_builder'

/** Finding coaches and athletes. */
export const explore: Subsystem = {
  register(services) {
    const pages = services.onFirstUse(() => import('./explore_pages'))
    services.add(ExploreRouteBuilder, (get) => pages.routes(get, 'buildExplore'))
  },
}
