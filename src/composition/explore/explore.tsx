import { ComingSoon } from '@/composition/coming_soon'
import type { Subsystem } from '@/composition/subsystem'
import { ExploreRouteBuilder } from '@/presentation/features/explore/routing/explore_route_builder'

/** Finding coaches and athletes. */
export const explore: Subsystem = {
  register(services) {
    services.set(ExploreRouteBuilder, {
      buildExplore: () => <ComingSoon />,
    })
  },
}
