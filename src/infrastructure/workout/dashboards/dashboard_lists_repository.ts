import { AccountContext } from '@/core/context/account_context'
import type { Guard } from '@/core/errors/guard'
import { guarded } from '@/core/errors/guarded'
import type { DashboardListsRepository } from '@/domain/workout/dashboards/dashboard_lists_repository'
import { asTrainedHere } from '../runs/trained_here'
import type { WorkoutRunDao } from '../runs/workout_run_dao'
import type { DashboardRemoteDataSource } from './dashboard_remote_data_source'

export function createDashboardListsRepository(
  remote: DashboardRemoteDataSource,
  runs: WorkoutRunDao,
  guard: Guard,
): DashboardListsRepository {
  const name = 'DashboardListsRepository'
  return {
    ...guarded(name, remote, guard),
    listDailySessions: (of, cursor) =>
      guard.runAsync(
        async () => {
          const { items, next } = await remote.listDailySessions(of, cursor)
          return { items: await asTrainedHere(runs, AccountContext.currentId, items), next }
        },
        { context: `${name}.listDailySessions` },
      ),
  }
}
