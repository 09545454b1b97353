import { debounceTime } from 'rxjs'
import type { RefreshProfilesUseCase } from '@/application/profile/refresh_profiles_use_case'
import { Cubit } from '@/platform/bloc/cubit'

/** While the user scrolls, nothing is fetched. */
export const scrollingPause = 250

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
    this.own(this.stream.pipe(debounceTime(scrollingPause)).subscribe((userIds) => this.refresh(userIds)))
  }

  /** Nobody while the screen is covered or the application hidden. */
  show(userIds: ReadonlySet<string>): void {
    this.emit(userIds)
  }

  private refresh(userIds: ReadonlySet<string>): void {
    if (userIds.size === 0) return
    const { accountId, ...rest } = this.options
    const isActive = () => !this.isClosed && this.state.size > 0
    // What could not be fetched is asked for again when the screen changes; the stored profiles are shown anyway.
    void this.refreshProfiles.call(accountId, { userIds: [...userIds], isActive, ...rest })
  }
}
