import type { Observable } from 'rxjs'
import type { Result } from '@/core/errors/result'
import type { UserSetting } from './user_setting'

export type UserSettingKey = Pick<UserSetting, 'accountId' | 'key'>

/** Small values by account and key, in the local database. */
export abstract class UserSettingRepository {
  /** Each setting that `upsert` has stored, of every account. */
  abstract readonly saved: Observable<UserSetting>

  abstract get(key: UserSettingKey): Promise<Result<UserSetting | null>>
  /** An empty value is refused, and the one before it stays. */
  abstract upsert(setting: UserSetting): Promise<Result<void>>
  abstract delete(key: UserSettingKey): Promise<Result<void>>
  /** Deletes those that still have the given value, at most 100 in one call; answers how many they were. */
  abstract deleteBatchIfUnchanged(
    accountId: string,
    settings: readonly UserSetting[],
  ): Promise<Result<number>>
  /** The settings of all accounts whose key begins with the text. */
  abstract getByKeyPrefix(prefix: string): Promise<Result<UserSetting[]>>
}
