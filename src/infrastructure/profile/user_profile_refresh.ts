import type { AuthStateManager } from '@/application/account/auth_state_manager'
import { AccountContext } from '@/core/context/account_context'
import type { Guard } from '@/core/errors/guard'
import { type Result, success } from '@/core/errors/result'
import type { ProfileSource } from '@/domain/profile/user_profile'
import type { ProfileRefresh } from '@/domain/profile/user_profile_repository'
import type { UserProfileRow } from '@/infrastructure/database/tables/user_profiles'
import { deviceTime } from '@/platform/calendar/device_time'
import { BatchQueue } from '@/platform/promises/batch_queue'
import type { UserProfileDao } from './user_profile_dao'
import { ProfileFetch } from './user_profile_fetch'
import type { FetchProfiles } from './user_profile_sources'

const batchSize = 50

/** Updates stored profiles in batches. Simultaneous calls for the same user share one request. */
export class UserProfileRefresh {
  private readonly pending = new Map<string, ProfileFetch>()
  private readonly queues = new Map<string, BatchQueue<ProfileFetch>>()
  private readonly revisions = new Map<string, number>()

  constructor(
    private readonly sources: Readonly<Record<ProfileSource, FetchProfiles>>,
    private readonly profiles: Pick<UserProfileDao, 'getByUserIds'>,
    private readonly accounts: Pick<AuthStateManager, 'currentUserId'>,
    private readonly guard: Guard,
  ) {}

  /**
   * Called after a change to the profile was sent. Running requests may miss the change, so later calls begin new ones.
   */
  changed(userId: string): void {
    this.revisions.set(userId, (this.revisions.get(userId) ?? 0) + 1)
  }

  async refresh(
    userIds: readonly string[],
    request: ProfileRefresh,
    isRepeated = false,
  ): Promise<Result<void>> {
    const { source, maxAge, isActive } = request
    const accountId = AccountContext.currentId
    const revisionOf = (userId: string) => (source === 'chat' ? this.revisions.get(userId) : undefined)

    const begun: ProfileFetch[] = []
    const fetches = [...new Set(userIds)].map((userId) => {
      const revision = revisionOf(userId)
      const key = [accountId, source, userId, revision].join('/')
      let fetch = this.pending.get(key)
      if (!fetch) {
        fetch = new ProfileFetch(key, userId, maxAge)
        this.pending.set(key, fetch)
        begun.push(fetch)
      }
      fetch.join(
        () => isActive() && this.accounts.currentUserId === accountId && revisionOf(userId) === revision,
      )
      return fetch
    })
    this.queueFor(accountId, source).add(...begun)
    const results = await Promise.all(fetches.map(({ result }) => result))
    const failure = results.find((result) => !result.ok)
    if (failure) return failure

    const unserved = fetches.filter((fetch) => !fetch.serves(maxAge))
    if (unserved.length === 0 || isRepeated || !isActive()) return success()
    return this.refresh(
      unserved.map(({ userId }) => userId),
      request,
      true,
    )
  }

  private queueFor(accountId: string, source: ProfileSource): BatchQueue<ProfileFetch> {
    const key = `${accountId}/${source}`
    const queue =
      this.queues.get(key) ??
      new BatchQueue(batchSize, (batch) => AccountContext.run(accountId, () => this.run(source, batch)))
    this.queues.set(key, queue)
    return queue
  }

  private async run(source: ProfileSource, batch: readonly ProfileFetch[]): Promise<void> {
    const outcome = await this.guard.runAsync(() => this.fetch(source, batch), {
      context: `UserProfileRepository.refreshProfiles.${source}`,
    })
    for (const fetch of batch) {
      this.pending.delete(fetch.key)
      fetch.complete(fetch.outcome === 'open' ? outcome : success())
    }
  }

  private async fetch(source: ProfileSource, batch: readonly ProfileFetch[]): Promise<void> {
    const rows = await this.profiles.getByUserIds(batch.map(({ userId }) => userId))
    const stored = new Map(rows.map((row) => [row.user_id, row]))
    const due = new Map<string, ProfileFetch>()
    for (const fetch of batch) {
      if (!fetch.isWanted()) fetch.outcome = 'dropped'
      else if (isRecent(fetchedAt(source, stored.get(fetch.userId)), fetch.maxAge)) fetch.outcome = 'recent'
      else due.set(fetch.userId, fetch)
    }
    if (due.size > 0) await this.sources[source](due, stored)
  }
}

function fetchedAt(source: ProfileSource, row: UserProfileRow | undefined): number | null {
  return (source === 'chat' ? row?.chat_fetched_at : row?.security_name_fetched_at) ?? null
}

/** A time in the future does not count, because the device's clock was wrong then, or is wrong now. */
function isRecent(time: number | null, maxAge: number): boolean {
  const age = time === null ? -1 : deviceTime().getTime() - time
  return age >= 0 && age < maxAge
}
