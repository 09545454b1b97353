import type { Result } from '@/core/errors/result'
import type { UserProfileInfo, UserProfileInfoEdit } from './user_profile_info'

/** The personal details of the running account's user. */
export abstract class UserProfileInfoRepository {
  /** Empty details for a user who has never saved any. */
  abstract getCurrent(): Promise<Result<UserProfileInfo>>
  /** Answers the details as they are from now on. */
  abstract save(
    edit: UserProfileInfoEdit & Pick<UserProfileInfo, 'revision'>,
  ): Promise<Result<UserProfileInfo>>
}
