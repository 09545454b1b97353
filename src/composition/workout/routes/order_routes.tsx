import type { Subsystems } from '@/composition/subsystem'
import type { TrainingRouteBuilder } from '@/presentation/features/workout/routing/training_route_builder'

/** What programs cost, and paying them. */
export const orderRoutes = (
  services: Subsystems,
): Pick<TrainingRouteBuilder, 'buildOrders' | 'buildOrdersTab'> => {
  const pages = services.onFirstUse(
    () => import('../order_pages'),
    () => import('../workout_services'),
  )
  const { get } = services
  return {
    buildOrders: (of) => pages((page) => page.buildOrders(get, of)),
    buildOrdersTab: (of) => pages((page) => page.buildOrdersTab(get, of)),
  }
}
