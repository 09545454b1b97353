import type { ProfileSource } from '@/domain/entities/profile/user_profile'
import type { UserProfileDao } from '@/infrastructure/data_sources/local/database/daos/user_profile_dao'
import type { UserProfileRow } from '@/infrastructure/data_sources/local/database/tables/user_profiles'
import type { SearchRemoteDataSource } from '@/infrastructure/data_sources/remote/search_remote_data_source'
import type { UserProfileRemoteDataSource } from '@/infrastructure/data_sources/remote/user_profile_remote_data_source'
import type { UserProfileDto } from '@/infrastructure/dtos/profile/user_profile_dto'
import type { PublicUserIdentityDto } from '@/infrastructure/dtos/public_user_identity_dto'
import { imagesToStoredJson } from '@/infrastructure/mappers/user_profile_mapper'
import { DatabaseError } from '@/platform/database/database_error'
import type { ProfileFetch } from './user_profile_fetch'

/**
 * Fetches users from one service, stores what it tells, and gives each fetch its outcome. Fails when the service
 * left somebody out. `stored` is what was there before: a row that has changed since then is newer.
 */
export type FetchProfiles = (
  due: ReadonlyMap<string, ProfileFetch>,
  stored: ReadonlyMap<string, UserProfileRow>,
) => Promise<void>

/** The two services from which a stored profile comes. */
export class UserProfileSources implements Readonly<Record<ProfileSource, FetchProfiles>> {
  constructor(
    private readonly remote: UserProfileRemoteDataSource,
    private readonly search: SearchRemoteDataSource,
    private readonly profiles: UserProfileDao,
    /** Hears of each row that was written; null when the write came too late. */
    private readonly onStored: (row: UserProfileRow | null) => void,
  ) {}

  readonly chat: FetchProfiles = async (due, stored) => {
    const { profiles, missingUserIds, failedUserIds } = await this.remote.getBatchSnapshot([...due.keys()])
    const settle = async ([userId, fetch]: [string, ProfileFetch]) => {
      const profile = profiles.get(userId)
      if (!fetch.isWanted()) fetch.outcome = 'dropped'
      else if (profile || missingUserIds.has(userId)) {
        if (profile) await this.storeProfile(profile, stored.get(userId), fetch.isWanted)
        fetch.outcome = 'fetched'
      }
    }
    // Not one after the other: while much arrives, each of them would have to queue behind all that.
    await Promise.all([...due].map(settle))
    const open = openOnes(due)
    if (open.length === 0) return
    const failed = open.filter(({ userId }) => failedUserIds.has(userId)).length
    const counts = `failed: ${failed}, unreported: ${open.length - failed}`
    throw new Error(`Some Chat profiles could not be refreshed (${counts})`)
  }

  readonly securityName: FetchProfiles = async (due, stored) => {
    for (const identity of await this.search.getPublicIdentities([...due.keys()])) {
      const fetch = due.get(identity.userId)
      if (!fetch) continue
      const isWanted = fetch.isWanted()
      if (isWanted) await this.storeName(identity, stored.get(identity.userId), fetch.isWanted)
      fetch.outcome = isWanted ? 'fetched' : 'dropped'
    }
    if (openOnes(due).length > 0) throw new Error('Some Search profiles could not be refreshed')
  }

  private async storeProfile(
    { images, ...profile }: UserProfileDto,
    stored: UserProfileRow | undefined,
    canWrite: () => boolean,
  ): Promise<void> {
    try {
      const row = await this.profiles.upsertProfile(
        { ...profile, imageJson: images && imagesToStoredJson(images), fetchedAt: Date.now() },
        { canWrite, expectedRevision: stored?.chat_revision ?? 0 },
      )
      this.onStored(row)
    } catch (error) {
      // Who has no name yet, or one that is far too long, must not spoil the batch for the others.
      if (!(error instanceof DatabaseError && error.reason === 'invalid_data')) throw error
    }
  }

  private async storeName(
    { userId, isDeleted, fullName }: PublicUserIdentityDto,
    stored: UserProfileRow | undefined,
    canWrite: () => boolean,
  ): Promise<void> {
    const expectedRevision = stored?.security_name_revision ?? 0
    const name = { fullName, fetchedAt: Date.now(), expectedRevision }
    this.onStored(
      isDeleted
        ? await this.profiles.markDeleted(userId, canWrite)
        : await this.profiles.saveSecurityName(userId, name, canWrite),
    )
  }
}

function openOnes(fetches: ReadonlyMap<string, ProfileFetch>): ProfileFetch[] {
  return [...fetches.values()].filter(({ outcome }) => outcome === 'open')
}
