import type { MemberDailySession } from '@/domain/workout/dashboards/dashboard_statistics'
import type { WorkoutRunDao } from './workout_run_dao'

/** The sessions of a day as this device knows them: the service hears of a run only when it is over. */
export function asTrainedHere(
  runs: WorkoutRunDao,
  accountId: string,
  sessions: readonly MemberDailySession[],
): Promise<MemberDailySession[]> {
  return Promise.all(
    sessions.map(async (session) => {
      if (session.status === 'Completed') return session
      return { ...session, status: (await runs.statusOn(accountId, session, session.date)) ?? session.status }
    }),
  )
}
