import type { Subsystems } from '@/composition/subsystem'
import type { TrainingRouteBuilder } from '@/presentation/features/workout/routing/training_route_builder'

/** What was measured. */
export const recordRoutes = (
  services: Subsystems,
): Pick<TrainingRouteBuilder, 'buildStrength' | 'buildMeasurements'> => {
  const pages = services.onFirstUse(
    () => import('../record_pages'),
    () => import('../workout_services'),
    () => import('../workout_media_services'),
  )
  const { get } = services
  return {
    buildStrength: (of) => pages((page) => page.buildStrength(get, of)),
    buildMeasurements: (of) => pages((page) => page.buildMeasurements(get, of)),
  }
}
