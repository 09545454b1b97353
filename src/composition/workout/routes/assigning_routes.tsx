import { ComingSoonPage } from '@/composition/coming_soon'
import type { Subsystems } from '@/composition/subsystem'
import type { CoachingRouteBuilder } from '@/presentation/features/workout/routing/coaching_route_builder'

/** Programs, athletes, and giving the ones to the others. */
export const assigningRoutes = (
  _services: Subsystems,
): Omit<CoachingRouteBuilder, 'buildEditor' | 'buildMovements'> => ({
  buildPrograms: () => <ComingSoonPage />,
  buildAthletes: () => <ComingSoonPage />,
  buildAthlete: () => <ComingSoonPage />,
  buildAthletePicker: () => <ComingSoonPage />,
  buildAssignments: () => <ComingSoonPage />,
  buildAssignment: () => <ComingSoonPage />,
  buildNewAssignment: () => <ComingSoonPage />,
})
