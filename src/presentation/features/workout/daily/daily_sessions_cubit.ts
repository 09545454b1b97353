import type { DashboardListsRepository } from '@/domain/workout/dashboards/dashboard_lists_repository'
import type { MemberDailySession } from '@/domain/workout/dashboards/dashboard_statistics'
import { PagedCubit } from '@/presentation/shared/lists/paged_cubit'

interface DailySessionsOf {
  readonly categoryId: string
  readonly lists: Pick<DashboardListsRepository, 'listDailySessions'>
  /** The device's clock: the day is the one on which the athlete lives. */
  readonly now: () => Date
}

export const keyOfDailySession = ({ assignmentId, sessionId }: MemberDailySession): string =>
  `${assignmentId}/${sessionId}`

/** What an athlete has to train on one day. The question is the day, in local midnights. */
export class DailySessionsCubit extends PagedCubit<MemberDailySession, number> {
  constructor(private readonly of: DailySessionsOf) {
    super({
      query: dayOf(of.now()),
      keyOf: keyOfDailySession,
      fetch: (day, cursor) =>
        of.lists.listDailySessions({ categoryId: of.categoryId, day: new Date(day) }, cursor),
    })
  }

  /** Those of today. Another day begins with an empty list. */
  readonly loadToday = (): Promise<void> => {
    const today = dayOf(this.of.now())
    return today === this.state.query ? this.load() : this.ask(today)
  }
}

const dayOf = (moment: Date): number => new Date(moment).setHours(0, 0, 0, 0)
