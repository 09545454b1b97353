import { ComingSoon } from '@/composition/coming_soon'
import type { Subsystem } from '@/composition/subsystem'
import { TrainingRouteBuilder } from '@/presentation/features/workout/routing/training_route_builder'
import { recordRoutes } from './routes/record_routes'
import { runRoutes } from './routes/run_routes'

/** Training, and what was done. */
export const training: Subsystem = {
  register(services) {
    services.set(TrainingRouteBuilder, {
      ...runRoutes(services),
      ...recordRoutes(services),
      buildOrders: () => <ComingSoon />,
    })
  },
}
