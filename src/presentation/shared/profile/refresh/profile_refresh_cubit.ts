import type { RefreshProfilesUseCase } from '@/application/profile/refresh_profiles_use_case'
import { wait } from '@/platform/promises/wait'
import { Cubit } from '@/platform/state_holders/cubit'
import { afterPause } from '@/platform/streams/after_pause'

/** While the user scrolls, nothing is fetched. */
export const scrollingPause = 250

/** Between two tries, in milliseconds. */
const firstPause = 3000
const longestPause = 60_000

interface ProfileRefreshOptions {
  accountId: string
  /** In milliseconds. */
  maxAge: number
  includeSecurityNames: boolean
}

/** The users on screen, whose profiles it keeps up to date. */
export class ProfileRefreshCubit extends Cubit<ReadonlySet<string>> {
  constructor(
    private readonly refreshProfiles: Pick<RefreshProfilesUseCase, 'call'>,
    private readonly options: ProfileRefreshOptions,
  ) {
    super(new Set())
    this.own(this.stream.pipe(afterPause(scrollingPause)).subscribe((userIds) => this.refresh(userIds)))
  }

  /** Nobody while the screen is covered or the application hidden. */
  show(userIds: ReadonlySet<string>): void {
    this.emit(userIds)
  }

  /** Until it works or somebody else is on screen: a name that is missing comes back by itself. */
  private async refresh(userIds: ReadonlySet<string>): Promise<void> {
    const wanted = this.begin('refresh')
    if (userIds.size === 0) return
    const { accountId, ...rest } = this.options
    const isActive = () => !this.isClosed && this.state.size > 0
    for (let pause = firstPause; wanted(); pause = Math.min(2 * pause, longestPause)) {
      const { ok } = await this.refreshProfiles.call(accountId, { userIds: [...userIds], isActive, ...rest })
      if (ok) return
      await wait(pause)
    }
  }
}
