import type { Subsystems } from '@/composition/subsystem'
import type { TrainingRouteBuilder } from '@/presentation/features/workout/routing/training_route_builder'

/** The home of a sport, which comes with little code, and what stands behind its numbers. */
export const homeRoutes = (
  services: Subsystems,
): Pick<TrainingRouteBuilder, 'buildHome' | 'buildDailySessions' | 'buildActivity'> => {
  const { get } = services
  const home = services.onFirstUse(
    () => import('../home_pages'),
    () => import('../dashboard_services'),
  )
  const lists = services.onFirstUse(
    () => import('../dashboard_pages'),
    () => import('../dashboard_services'),
  )
  return {
    buildHome: (of) => home((page) => page.buildHome(get, of)),
    buildDailySessions: (of) => lists((page) => page.buildDailySessions(get, of)),
    buildActivity: (of) => lists((page) => page.buildActivity(get, of)),
  }
}
