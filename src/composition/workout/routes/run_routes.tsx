import { ComingSoonPage } from '@/composition/coming_soon'
import type { Subsystems } from '@/composition/subsystem'
import type { TrainingRouteBuilder } from '@/presentation/features/workout/routing/training_route_builder'

/** An athlete's plans, and the page on which they train. */
export const runRoutes = (
  _services: Subsystems,
): Pick<TrainingRouteBuilder, 'buildAssignments' | 'buildAssignment' | 'buildRun'> => ({
  buildAssignments: () => <ComingSoonPage />,
  buildAssignment: () => <ComingSoonPage />,
  buildRun: () => <ComingSoonPage />,
})
