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
import { workoutPages } from './workout_pages'

/** The pages with which coaches write programs, assign them and follow their athletes. */
export const coaching: Subsystem = {
  register(services) {
    const programs = workoutPages(services, () => import('./editor_pages'))
    const movements = workoutPages(services, () => import('./movement_pages'))
    const assigning = workoutPages(services, () => import('./assigning_pages'))
    const athletes = services.onFirstUse(
      () => import('./athlete_pages'),
      () => import('./workout_services'),
    )
    services.add(CoachingRouteBuilder, (get) => ({
      ...programs.routes(get, 'buildEditor'),
      ...movements.routes(get, 'buildMovements'),
      ...assigning.routes(get, 'buildPrograms', 'buildAthletes', 'buildAthlete'),
      ...assigning.routes(get, 'buildAssignments', 'buildAssignment', 'buildNewAssignment'),
      ...athletes.routes(get, 'buildAthletePicker'),
    }))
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
