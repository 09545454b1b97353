import { ComingSoon, ComingSoonPage } from '@/composition/coming_soon'
import type { Subsystems } from '@/composition/subsystem'
import type { TrainingRouteBuilder } from '@/presentation/features/workout/routing/training_route_builder'

/** The home of a sport, and what was measured. */
export const recordRoutes = (
  _services: Subsystems,
): Pick<TrainingRouteBuilder, 'buildHome' | 'buildStrength' | 'buildMeasurements'> => ({
  buildHome: () => <ComingSoon />,
  buildStrength: () => <ComingSoonPage />,
  buildMeasurements: () => <ComingSoonPage />,
})
