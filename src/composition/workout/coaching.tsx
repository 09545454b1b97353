import AssignmentOutlined from '@mui/icons-material/AssignmentOutlined'
import CalendarMonthOutlined from '@mui/icons-material/CalendarMonthOutlined'
import FitnessCenterRounded from '@mui/icons-material/FitnessCenterRounded'
import MonitorWeightOutlined from '@mui/icons-material/MonitorWeightOutlined'
import PersonSearchOutlined from '@mui/icons-material/PersonSearchOutlined'
import type { Subsystem } from '@/composition/subsystem'
import { workspaceName } from '@/domain/workspace/user_workspace'
import { DrawerEntries } from '@/presentation/app/navigation/drawer_entries'
import { CoachingRouteBuilder } from '@/presentation/features/workout/routing/coaching_route_builder'
import { TrainingRouteBuilder } from '@/presentation/features/workout/routing/training_route_builder'
import { entryAs } from './drawer_entry'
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
    const training = get(TrainingRouteBuilder)
    get(DrawerEntries).add(
      entryAs('mentor', (of) => routes.buildPrograms(of), {
        place: 'programs',
        title: 'workout.management.programs',
        icon: CalendarMonthOutlined,
        subtitle: ({ workspace }, language) => (workspace ? workspaceName(workspace, language) : ''),
      }),
      entryAs('mentor', (of) => routes.buildMovements(of), {
        place: 'programs',
        title: 'workout.management.movements',
        icon: FitnessCenterRounded,
      }),
      entryAs('mentor', (of) => routes.buildAthletes(of), {
        place: 'athletes',
        title: 'workout.management.athletes',
        icon: PersonSearchOutlined,
      }),
      entryAs('mentor', (of) => routes.buildAssignments(of), {
        place: 'athletes',
        title: 'workout.management.assignments',
        icon: AssignmentOutlined,
      }),
      entryAs('mentor', (of) => training.buildStrength(of), {
        place: 'athletes',
        title: 'workout.one_rep_max.title',
        icon: FitnessCenterRounded,
      }),
      entryAs('mentor', (of) => training.buildMeasurements(of), {
        place: 'athletes',
        title: 'workout.measurements.title',
        icon: MonitorWeightOutlined,
      }),
    )
  },
}
