import type { Subsystems } from '@/composition/subsystem'
import type { CoachingRouteBuilder } from '@/presentation/features/workout/routing/coaching_route_builder'

/** The library of movements. */
export const movementRoutes = (services: Subsystems): Pick<CoachingRouteBuilder, 'buildMovements'> => {
  const pages = services.onFirstUse(
    () => import('../movement_pages'),
    () => import('../workout_services'),
    () => import('../workout_media_services'),
  )
  return { buildMovements: (of) => pages((page) => page.buildMovements(services.get, of)) }
}
