import type { Subsystems } from '@/composition/subsystem'
import type { CoachingRouteBuilder } from '@/presentation/features/workout/routing/coaching_route_builder'

/** Programs, athletes, and giving the ones to the others. */
export const assigningRoutes = (
  services: Subsystems,
): Omit<CoachingRouteBuilder, 'buildEditor' | 'buildMovements'> => {
  const picker = services.onFirstUse(
    () => import('../athlete_pages'),
    () => import('../workout_services'),
  )
  const pages = services.onFirstUse(
    () => import('../assigning_pages'),
    () => import('../workout_services'),
    () => import('../workout_media_services'),
  )
  const { get } = services
  return {
    buildPrograms: (of) => pages((page) => page.buildPrograms(get, of)),
    buildAthletes: (of) => pages((page) => page.buildAthletes(get, of)),
    buildAthlete: (of) => pages((page) => page.buildAthlete(get, of)),
    buildAthletePicker: (of) => picker((page) => page.buildAthletePicker(get, of)),
    buildAssignments: (of) => pages((page) => page.buildAssignments(get, of)),
    buildAssignment: (of) => pages((page) => page.buildAssignment(get, of)),
    buildNewAssignment: (of) => pages((page) => page.buildNewAssignment(get, of)),
  }
}
