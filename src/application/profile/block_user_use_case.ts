import type { DomainEventPublisher } from '@/application/events/domain_event_publisher'
import { AccountContext } from '@/core/context/account_context'
import { ServerFailure } from '@/core/errors/failure'
import { failed, type Result, success } from '@/core/errors/result'
import { AccountUseCase } from '@/core/use_cases/account_use_case'
import { OwnBlockChangedEvent } from '@/domain/profile/block_changed_events'
import type { BlockedUserPage, BlockRepository } from '@/domain/profile/block_repository'

interface Params {
  userId: string
  /** False to unblock the user. */
  blocked: boolean
}

/** Blocks a user, who can then no longer write to the account, or unblocks them. */
export class BlockUserUseCase extends AccountUseCase<void, Params> {
  constructor(
    private readonly blocks: BlockRepository,
    private readonly events: DomainEventPublisher,
  ) {
    super()
  }

  protected async execute({ userId, blocked }: Params): Promise<Result<void>> {
    const changed = await (blocked ? this.blocks.blockUser(userId) : this.blocks.unblockUser(userId))
    if (!changed.ok) return changed
    if (changed.value !== blocked) return failed(new ServerFailure('errors.block_outcome_unknown'))
    this.events.publish(new OwnBlockChangedEvent(AccountContext.currentId, userId, blocked))
    return success()
  }
}

/** Returns a page of the users whom the account has blocked. Takes the previous page's cursor; null at first. */
export class GetBlockedUsersUseCase extends AccountUseCase<BlockedUserPage, string | null> {
  constructor(private readonly blocks: BlockRepository) {
    super()
  }

  protected execute(cursor: string | null): Promise<Result<BlockedUserPage>> {
    return this.blocks.getBlockedUsers(cursor)
  }
}
