import { filter } from 'rxjs'
import type { DomainEventStream } from '@/application/events/domain_event_stream'
import type { BlockUserUseCase, GetBlockedUsersUseCase } from '@/application/profile/block_user_use_case'
import { OwnBlockChangedEvent } from '@/domain/profile/block_changed_events'
import { Cubit } from '@/platform/state_holders/cubit'
import { errorNotice, type Notice, successNotice } from '@/presentation/shared/notices/notice'

export interface BlockedUsersState {
  readonly userIds: readonly string[]
  /** Null when the list is complete, and before its first page has loaded. */
  readonly nextCursor: string | null
  readonly isLoading: boolean
  /** Whether the last page that was requested could not be loaded. */
  readonly hasFailed: boolean
}

/** The users whom the account has blocked. Also blocks and unblocks users on pages that do not show this list. */
export class BlockedUsersCubit extends Cubit<BlockedUsersState, Notice> {
  /** Blocks (true) and unblocks (false) since the last page was requested, which may not contain them. */
  private readonly changedMeanwhile = new Map<string, boolean>()

  constructor(
    private readonly accountId: string,
    private readonly blockUser: Pick<BlockUserUseCase, 'call'>,
    private readonly getBlockedUsers: Pick<GetBlockedUsersUseCase, 'call'>,
    events: DomainEventStream,
  ) {
    super({ userIds: [], nextCursor: null, isLoading: false, hasFailed: false })
    this.own(
      events
        .on(OwnBlockChangedEvent)
        .pipe(filter(({ forUserId }) => forUserId === accountId))
        .subscribe(({ peerUserId, blocked }) => {
          this.changedMeanwhile.set(peerUserId, blocked)
          this.patch({ userIds: this.withChanges(this.state.userIds) })
        }),
    )
  }

  /** Loads the next page, or the first one if there is no next. */
  readonly load = async (): Promise<void> => {
    if (this.state.isLoading) return
    const { nextCursor: cursor } = this.state
    this.changedMeanwhile.clear()
    this.patch({ isLoading: true, hasFailed: false })
    const page = await this.getBlockedUsers.call(this.accountId, cursor)
    if (page.ok) {
      const { userIds, nextCursor } = page.value
      const all = cursor === null ? userIds : [...this.state.userIds, ...userIds]
      this.patch({ userIds: this.withChanges(all), nextCursor, isLoading: false })
    } else {
      this.patch({ isLoading: false, hasFailed: true })
      this.announce(errorNotice(page.failure))
    }
  }

  /** Returns whether it worked. */
  readonly setBlocked = async (userId: string, blocked: boolean): Promise<boolean> => {
    const changed = await this.blockUser.call(this.accountId, { userId, blocked })
    this.announce(
      changed.ok
        ? successNotice(blocked ? 'label.user_blocked' : 'label.user_unblocked')
        : errorNotice(changed.failure),
    )
    return changed.ok
  }

  private withChanges(userIds: readonly string[]): string[] {
    const changed = new Set(userIds)
    for (const [userId, isBlocked] of this.changedMeanwhile) {
      if (isBlocked) changed.add(userId)
      else changed.delete(userId)
    }
    return [...changed]
  }
}
