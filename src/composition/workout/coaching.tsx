import { ComingSoonPage } from '@/composition/coming_soon'
import type { Subsystem } from '@/composition/subsystem'
import { CoachingRouteBuilder } from '@/presentation/features/workout/routing/coaching_route_builder'

/** Writing programs, assigning them, following athletes. */
export const coaching: Subsystem = {
  register(services) {
    services.set(CoachingRouteBuilder, {
      buildPrograms: () => <ComingSoonPage />,
      buildEditor: () => <ComingSoonPage />,
      buildMovements: () => <ComingSoonPage />,
      buildMovementPicker: () => <ComingSoonPage />,
      buildAthletes: () => <ComingSoonPage />,
      buildAthlete: () => <ComingSoonPage />,
      buildAthletePicker: () => <ComingSoonPage />,
      buildAssignments: () => <ComingSoonPage />,
      buildAssignment: () => <ComingSoonPage />,
      buildNewAssignment: () => <ComingSoonPage />,
    })
  },
}
