import type { ProfileSource } from '@/domain/profile/user_profile'
import type { UserProfileRow } from '@/infrastructure/database/tables/user_profiles'
import type { SearchRemoteDataSource } from '@/infrastructure/explore/search_remote_data_source'
import { deviceTime } from '@/platform/calendar/device_time'
import { DatabaseError } from '@/platform/database/database_error'
import type { PublicUserIdentityDto } from './public_user_identity_dto'
import type { UserProfileDao } from './user_profile_dao'
import type { UserProfileDto } from './user_profile_dto'
import type { ProfileFetch } from './user_profile_fetch'
import { imagesToStoredJson } from './user_profile_mapper'
import type { UserProfileRemoteDataSource } from './user_profile_remote_data_source'

/**
 * Fetches profiles from one service, stores them, and sets the outcome of each fetch. Throws if the service has left
 * out a user, or reports that one has failed. `stored`: the rows as they were before. A row that has changed since is
 * newer than the answer.
 */
export type FetchProfiles = (
  due: ReadonlyMap<string, ProfileFetch>,
  stored: ReadonlyMap<string, UserProfileRow>,
) => Promise<void>

interface FetchedProfile {
  readonly profile: UserProfileDto
  readonly stored: UserProfileRow | undefined
  readonly fetch: ProfileFetch
}

/** Fetches from the two services whose data a stored profile combines. */
export class UserProfileSources implements Readonly<Record<ProfileSource, FetchProfiles>> {
  constructor(
    private readonly remote: UserProfileRemoteDataSource,
    private readonly search: SearchRemoteDataSource,
    private readonly profiles: UserProfileDao,
  ) {}

  readonly chat: FetchProfiles = async (due, stored) => {
    const { profiles, missingUserIds, failedUserIds } = await this.remote.getBatchSnapshot([...due.keys()])
    const fetched: FetchedProfile[] = []
    for (const [userId, fetch] of due) {
      const profile = profiles.get(userId)
      if (!fetch.isWanted()) fetch.outcome = 'dropped'
      else if (profile) fetched.push({ profile, stored: stored.get(userId), fetch })
      else if (missingUserIds.has(userId)) fetch.outcome = 'fetched'
    }
    await this.storeProfiles(fetched)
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

  /** Uses one transaction, because each separate write would have to wait while many messages arrive. */
  private async storeProfiles(fetched: readonly FetchedProfile[]): Promise<void> {
    const store = ({ profile: { images, ...profile }, stored, fetch }: FetchedProfile) =>
      this.profiles.upsertProfile(
        { ...profile, imageJson: images && imagesToStoredJson(images), fetchedAt: deviceTime().getTime() },
        { canWrite: fetch.isWanted, expectedRevision: stored?.chat_revision ?? 0 },
      )
    await this.profiles
      .together(() => Promise.all(fetched.map(store)))
      // An invalid profile, for example one without a name, must not keep the others of the batch from being stored.
      .catch((error) => {
        if (!isInvalid(error)) throw error
        return Promise.all(fetched.map((each) => store(each).catch(nullWhenInvalid)))
      })
    for (const { fetch } of fetched) fetch.outcome = 'fetched'
  }

  private async storeName(
    { userId, isDeleted, fullName }: PublicUserIdentityDto,
    stored: UserProfileRow | undefined,
    canWrite: () => boolean,
  ): Promise<void> {
    const expectedRevision = stored?.security_name_revision ?? 0
    const name = { fullName, fetchedAt: deviceTime().getTime(), expectedRevision }
    if (isDeleted) await this.profiles.markDeleted(userId, canWrite)
    else await this.profiles.saveSecurityName(userId, name, canWrite)
  }
}

function openOnes(fetches: ReadonlyMap<string, ProfileFetch>): ProfileFetch[] {
  return [...fetches.values()].filter(({ outcome }) => outcome === 'open')
}

const isInvalid = (error: unknown) => error instanceof DatabaseError && error.reason === 'invalid_data'

function nullWhenInvalid(error: unknown): null {
  if (isInvalid(error)) return null
  throw error
}
