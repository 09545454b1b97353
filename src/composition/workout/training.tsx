import { ComingSoon, ComingSoonPage } from '@/composition/coming_soon'
import type { Subsystem } from '@/composition/subsystem'
import { TrainingRouteBuilder } from '@/presentation/features/workout/routing/training_route_builder'

/** Training, and what was done. */
export const training: Subsystem = {
  register(services) {
    services.set(TrainingRouteBuilder, {
      buildHome: () => <ComingSoon />,
      buildAssignments: () => <ComingSoonPage />,
      buildAssignment: () => <ComingSoonPage />,
      buildRun: () => <ComingSoonPage />,
      buildStrength: () => <ComingSoonPage />,
      buildMeasurements: () => <ComingSoonPage />,
      buildOrders: () => <ComingSoon />,
    })
  },
}
