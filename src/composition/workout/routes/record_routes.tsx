import { ComingSoonPage } from '@/composition/coming_soon'
import type { Subsystems } from '@/composition/subsystem'
import type { TrainingRouteBuilder } from '@/presentation/features/workout/routing/training_route_builder'

/** What was measured. */
export const recordRoutes = (
  _services: Subsystems,
): Pick<TrainingRouteBuilder, 'buildStrength' | 'buildMeasurements'> => ({
  buildStrength: () => <ComingSoonPage />,
  buildMeasurements: () => <ComingSoonPage />,
})
