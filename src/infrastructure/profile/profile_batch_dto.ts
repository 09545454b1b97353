import { FormatException } from '@/core/exceptions/format_exception'
import { list, object } from '@/core/json/json_reader'
import { readUserProfile, type UserProfileDto } from './user_profile_dto'

/** The answer to a request for several users. Each of them should be in one of the three lists. */
export interface ProfileBatchDto {
  profiles: ReadonlyMap<string, UserProfileDto>
  missingUserIds: ReadonlySet<string>
  failedUserIds: ReadonlySet<string>
}

export const emptyProfileBatch: ProfileBatchDto = {
  profiles: new Map(),
  missingUserIds: new Set(),
  failedUserIds: new Set(),
}

export const readProfileBatch = object<ProfileBatchDto>((field, json) => {
  if (!Array.isArray(json.profiles)) throw new FormatException('Profile batch lacks valid snapshots')
  const profiles = new Map(
    field('profiles', list(readUserProfile)).map((profile) => [profile.userId, profile]),
  )
  const missingUserIds = field('missing_user_ids', readIds, new Set<string>())
  const failedUserIds = field('failed_user_ids', readIds, new Set<string>())
  const outcomes = [...profiles.keys(), ...missingUserIds, ...failedUserIds]
  if (new Set(outcomes).size < outcomes.length) {
    throw new FormatException('Profile batch contains conflicting outcomes')
  }
  return { profiles, missingUserIds, failedUserIds }
})

function readIds(value: unknown): Set<string> {
  const isValid = Array.isArray(value) && value.every((id) => typeof id === 'string' && id !== '')
  if (!isValid) throw new FormatException('Profile batch contains invalid outcome IDs')
  return new Set(value)
}
