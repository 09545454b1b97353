import type { Result } from '@/core/errors/result'
import type { UserProfileInfo, UserProfileInfoEdit } from './user_profile_info'

/** The personal details of the user whose account is in the current `AccountContext`. */
export abstract class UserProfileInfoRepository {
  /** Returns empty details for a user who has never saved any. */
  abstract getCurrent(): Promise<Result<UserProfileInfo>>
  /** Returns the details as the service has saved them, with their new revision. */
  abstract save(
    edit: UserProfileInfoEdit & Pick<UserProfileInfo, 'revision'>,
  ): Promise<Result<UserProfileInfo>>
}
