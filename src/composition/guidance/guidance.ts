import type { Subsystem } from '@/composition/subsystem'
import { GuidanceRouteBuilder } from '@/presentation/features/guidance/routing/guidance_route_builder'

/** The guide through the application. */
export const guidance: Subsystem = {
  register(services) {
    const views = services.onFirstUse(
      () => import('./guidance_views'),
      () => import('./guidance_services'),
    )
    services.add(GuidanceRouteBuilder, (get) => ({
      preload: views.preload,
      ...views.routes(get, 'buildTour', 'buildCenter'),
    }))
  },
}
