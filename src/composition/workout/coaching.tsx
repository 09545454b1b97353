import type { Subsystem } from '@/composition/subsystem'
import { CoachingRouteBuilder } from '@/presentation/features/workout/routing/coaching_route_builder'
import { assigningRoutes } from './routes/assigning_routes'
import { editorRoutes } from './routes/editor_routes'
import { movementRoutes } from './routes/movement_routes'

/** Writing programs, assigning them, following athletes. */
export const coaching: Subsystem = {
  register(services) {
    services.set(CoachingRouteBuilder, {
      ...editorRoutes(services),
      ...movementRoutes(services),
      ...assigningRoutes(services),
    })
  },
}
