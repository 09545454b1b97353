import AssignmentOutlined from '@mui/icons-material/AssignmentOutlined'
import CalendarMonthOutlined from '@mui/icons-material/CalendarMonthOutlined'
import FitnessCenterRounded from '@mui/icons-material/FitnessCenterRounded'
import PersonSearchOutlined from '@mui/icons-material/PersonSearchOutlined'
import type { ReactNode } from 'react'
import type { Subsystem } from '@/composition/subsystem'
import { isActiveAs, type UserWorkspace, workspaceName } from '@/domain/workspace/user_workspace'
import { DrawerEntries, type DrawerEntry } from '@/presentation/app/navigation/drawer_entries'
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
    const routes = get(CoachingRouteBuilder)
    get(DrawerEntries).add(
      ofCoach((of) => routes.buildPrograms(of), {
        place: 'programs',
        title: 'workout.management.programs',
        icon: CalendarMonthOutlined,
        subtitle: ({ workspace }, language) => (workspace ? workspaceName(workspace, language) : ''),
      }),
      ofCoach((of) => routes.buildMovements(of), {
        place: 'programs',
        title: 'workout.management.movements',
        icon: FitnessCenterRounded,
      }),
      ofCoach((of) => routes.buildAthletes(of), {
        place: 'athletes',
        title: 'workout.management.athletes',
        icon: PersonSearchOutlined,
      }),
      ofCoach((of) => routes.buildAssignments(of), {
        place: 'athletes',
        title: 'workout.management.assignments',
        icon: AssignmentOutlined,
      }),
    )
  },
}

/** There as long as the account coaches in the sport that is open. */
const ofCoach = (
  build: (of: { accountId: string; workspace: UserWorkspace }) => ReactNode,
  entry: Omit<DrawerEntry, 'isShown' | 'build'>,
): DrawerEntry => ({
  ...entry,
  isShown: ({ workspace }) => isActiveAs('mentor', workspace),
  build: ({ accountId, workspace }) => workspace && build({ accountId, workspace }),
})
