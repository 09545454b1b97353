import type { RefreshProfilesUseCase } from '@/application/profile/refresh_profiles_use_case'
import { wait } from '@/platform/promises/wait'
import { Cubit } from '@/platform/state_holders/cubit'
import { afterPause } from '@/platform/streams/after_pause'

/** In milliseconds. Nothing is fetched until the user has not scrolled for this long. */
export const scrollingPause = 250

/** Between two tries, in milliseconds. */
export const firstPause = 3000
export const longestPause = 60_000

interface ProfileRefreshOptions {
  accountId: string
  /** In milliseconds. */
  maxAge: number
  includeSecurityNames: boolean
}

/** Keeps the profiles of the users on screen up to date. Its state is the set of their ids. */
export class ProfileRefreshCubit extends Cubit<ReadonlySet<string>> {
  constructor(
    private readonly refreshProfiles: Pick<RefreshProfilesUseCase, 'call'>,
    private readonly options: ProfileRefreshOptions,
  ) {
    super(new Set())
    this.own(this.stream.pipe(afterPause(scrollingPause)).subscribe((userIds) => this.refresh(userIds)))
  }

  /** Sets the users who are on screen: none while the screen is covered or the application is hidden. */
  show(userIds: ReadonlySet<string>): void {
    this.emit(userIds)
  }

  /** Tries until it succeeds or other users are on screen, so that a missing name appears without the user's help. */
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
