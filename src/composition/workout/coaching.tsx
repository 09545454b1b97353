import FitnessCenterRounded from '@mui/icons-material/FitnessCenterRounded'
import type { Subsystem } from '@/composition/subsystem'
import { isActiveAs } from '@/domain/workspace/user_workspace'
import { DrawerEntries } from '@/presentation/app/navigation/drawer_entries'
import { CoachingRouteBuilder } from '@/presentation/features/workout/routing/coaching_route_builder'
import { assigningRoutes } from './routes/assigning_routes'
import { editorRoutes } from './routes/editor_routes'
import { movementRoutes } from './routes/movement_routes'

/** Writing programs, assigning them, following athletes. */
export const coaching: Subsystem = {
  register(services) {
    services.set(CoachingRouteBuilder, {
      ...editorRoutes(services),
      ...movementRoutes(services),
      ...assigningRoutes(services),
    })
  },

  start(get) {
    get(DrawerEntries).add({
      place: 'programs',
      title: 'workout.management.movements',
      icon: FitnessCenterRounded,
      isShown: ({ workspace }) => isActiveAs('mentor', workspace),
      build: ({ accountId, workspace }) =>
        workspace && get(CoachingRouteBuilder).buildMovements({ accountId, workspace }),
    })
  },
}
