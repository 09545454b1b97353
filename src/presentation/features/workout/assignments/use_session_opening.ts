import { useCallback } from 'react'
import type { WorkoutProgramSession } from '@/domain/workout/programs/program_tree'
import { useHasStayed } from '@/platform/navigation/in_sight'
import { useNavigator } from '@/platform/navigation/navigator_view'
import { useService } from '@/platform/service_locator/use_service'
import { TrainingRouteBuilder } from '../routing/training_route_builder'
import type { AssignmentCubit } from './assignment_cubit'
import { confirmStart } from './confirm_start_dialog'

/** Returns a function that prepares a run of a session and opens the page for it. */
export function useSessionOpening(cubit: AssignmentCubit, accountId: string) {
  const navigator = useNavigator()
  const routes = useService(TrainingRouteBuilder)
  const hasStayed = useHasStayed()
  return useCallback(
    async ({ id }: WorkoutProgramSession) => {
      const runId = await cubit.open(id, async (warnings) => hasStayed() && confirmStart(navigator, warnings))
      if (runId === null || !hasStayed()) return
      const athleteId = cubit.state.assignment?.athleteId
      void navigator.push(() =>
        routes.buildRun({ accountId, runId, athleteId: athleteId === accountId ? undefined : athleteId }),
      )
    },
    [cubit, accountId, navigator, routes, hasStayed],
  )
}
