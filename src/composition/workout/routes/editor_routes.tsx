import type { Subsystems } from '@/composition/subsystem'
import type { CoachingRouteBuilder } from '@/presentation/features/workout/routing/coaching_route_builder'

/** Writing a program. */
export const editorRoutes = (services: Subsystems): Pick<CoachingRouteBuilder, 'buildEditor'> => {
  const pages = services.onFirstUse(
    () => import('../editor_pages'),
    () => import('../workout_services'),
    () => import('../workout_media_services'),
  )
  return { buildEditor: (of) => pages((page) => page.buildEditor(services.get, of)) }
}
