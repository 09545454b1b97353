import type { Subsystems } from '@/composition/subsystem'
import type { TrainingRouteBuilder } from '@/presentation/features/workout/routing/training_route_builder'
import { buildHome } from '../home_pages'

/** The home of a sport, which is there at each start, and what stands behind its numbers. */
export const homeRoutes = (
  services: Subsystems,
): Pick<TrainingRouteBuilder, 'buildHome' | 'buildDailySessions' | 'buildActivity'> => {
  const { get } = services
  const lists = services.onFirstUse(() => import('../dashboard_pages'))
  return {
    buildHome: (of) => buildHome(get, of),
    buildDailySessions: (of) => lists((page) => page.buildDailySessions(get, of)),
    buildActivity: (of) => lists((page) => page.buildActivity(get, of)),
  }
}
