import { ComingSoonPage } from '@/composition/coming_soon'
import type { Subsystem } from '@/composition/subsystem'
import { SportsProfileRouteBuilder } from '@/presentation/features/sports_profile/routing/sports_profile_route_builder'

/** Who coaches and trains how, and how coach and athlete find together. */
export const sportsProfile: Subsystem = {
  register(services) {
    services.set(SportsProfileRouteBuilder, {
      buildProfile: () => <ComingSoonPage />,
      buildSettings: () => <ComingSoonPage />,
      buildRequests: () => <ComingSoonPage />,
    })
  },
}
