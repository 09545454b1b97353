import { ComingSoonPage } from '@/composition/coming_soon'
import type { Subsystems } from '@/composition/subsystem'
import type { CoachingRouteBuilder } from '@/presentation/features/workout/routing/coaching_route_builder'

/** Writing a program. */
export const editorRoutes = (_services: Subsystems): Pick<CoachingRouteBuilder, 'buildEditor'> => ({
  buildEditor: () => <ComingSoonPage />,
})
