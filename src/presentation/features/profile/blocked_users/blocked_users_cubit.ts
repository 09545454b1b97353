import { filter } from 'rxjs'
import type { DomainEventStream } from '@/application/abstractions/domain_event_stream'
import type {
  BlockUserUseCase,
  GetBlockedUsersUseCase,
} from '@/application/use_cases/block/block_user_use_case'
import type { TextKey } from '@/core/texts/text_table'
import { OwnBlockChangedEvent } from '@/domain/events/chat/block_changed_events'
import { Cubit } from '@/platform/bloc/cubit'

export interface BlockedUsersState {
  readonly userIds: readonly string[]
  /** Null when the list is complete, and before it is there. */
  readonly nextCursor: string | null
  readonly isLoading: boolean
  /** Of the page that was asked for last. */
  readonly hasFailed: boolean
}

export interface BlockedUsersNews {
  readonly type: 'success' | 'error'
  readonly messageKey: TextKey
}

/** Whom the account has blocked. Blocks and unblocks also where the list is not shown. */
export class BlockedUsersCubit extends Cubit<BlockedUsersState, BlockedUsersNews> {
  /** What has changed while a page was on its way, which cannot know of it. */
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

  /** The next page, or the first one when there is no next. */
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
      this.announce({ type: 'error', messageKey: page.failure.messageKey })
    }
  }

  /** Answers whether it worked. */
  readonly setBlocked = async (userId: string, blocked: boolean): Promise<boolean> => {
    const changed = await this.blockUser.call(this.accountId, { userId, blocked })
    this.announce(
      changed.ok
        ? { type: 'success', messageKey: blocked ? 'label.user_blocked' : 'label.user_unblocked' }
        : { type: 'error', messageKey: changed.failure.messageKey },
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
