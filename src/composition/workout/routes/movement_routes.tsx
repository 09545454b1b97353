import { ComingSoonPage } from '@/composition/coming_soon'
import type { Subsystems } from '@/composition/subsystem'
import type { CoachingRouteBuilder } from '@/presentation/features/workout/routing/coaching_route_builder'

/** The library of movements. */
export const movementRoutes = (
  _services: Subsystems,
): Pick<CoachingRouteBuilder, 'buildMovements' | 'buildMovementPicker'> => ({
  buildMovements: () => <ComingSoonPage />,
  buildMovementPicker: () => <ComingSoonPage />,
})
