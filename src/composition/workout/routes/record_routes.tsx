import { ComingSoon, ComingSoonPage } from '@/composition/coming_soon'
import type { Subsystems } from '@/composition/subsystem'
import type { TrainingRouteBuilder } from '@/presentation/features/workout/routing/training_route_builder'

/** The home of a sport, and what was measured. */
export const recordRoutes = (
  services: Subsystems,
): Pick<TrainingRouteBuilder, 'buildHome' | 'buildStrength' | 'buildMeasurements'> => {
  const pages = services.onFirstUse(
    () => import('../run_pages'),
    () => import('../workout_services'),
    () => import('../workout_media_services'),
  )
  return {
    buildHome: (home) =>
      home.workspace.role === 'member' ? (
        pages((page) => page.buildToday(services.get, home))
      ) : (
        <ComingSoon />
      ),
    buildStrength: () => <ComingSoonPage />,
    buildMeasurements: () => <ComingSoonPage />,
  }
}
