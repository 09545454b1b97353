import type { MemberDailySession } from '@/domain/workout/dashboards/dashboard_statistics'
import type { WorkoutRunDao } from './workout_run_dao'

/** Returns the sessions with their status on this device: the service learns of a run only at its end. */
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
