import type { Subsystems } from '@/composition/subsystem'
import type { TrainingRouteBuilder } from '@/presentation/features/workout/routing/training_route_builder'

/** An athlete's plans, and the page on which they train. */
export const runRoutes = (
  services: Subsystems,
): Pick<
  TrainingRouteBuilder,
  'buildAssignments' | 'buildAssignment' | 'buildAssignedSessions' | 'buildRun' | 'buildDemo'
> => {
  const pages = services.onFirstUse(
    () => import('../run_pages'),
    () => import('../workout_services'),
    () => import('../workout_media_services'),
  )
  const { get } = services
  return {
    buildAssignments: (of) => pages((page) => page.buildAssignments(get, of)),
    buildAssignment: (of) => pages((page) => page.buildAssignment(get, of)),
    buildAssignedSessions: (of) => pages((page) => page.buildAssignedSessions(get, of)),
    buildRun: (of) => pages((page) => page.buildRun(get, of)),
    buildDemo: (session) => pages((page) => page.buildDemo(get, session)),
  }
}
