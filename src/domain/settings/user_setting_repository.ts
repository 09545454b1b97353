import type { Observable } from 'rxjs'
import type { Result } from '@/core/errors/result'
import type { UserSetting } from './user_setting'

export type UserSettingKey = Pick<UserSetting, 'accountId' | 'key'>

/** Small values by account and key, stored in the local database. */
export abstract class UserSettingRepository {
  /** Emits each setting that `upsert` has stored, of any account. */
  abstract readonly saved: Observable<UserSetting>

  abstract get(key: UserSettingKey): Promise<Result<UserSetting | null>>
  /** Fails for an empty value, and keeps the stored one. */
  abstract upsert(setting: UserSetting): Promise<Result<void>>
  abstract delete(key: UserSettingKey): Promise<Result<void>>
  /**
   * Deletes the settings that still have the given values, and returns how many it has deleted. Accepts at most 100.
   */
  abstract deleteBatchIfUnchanged(
    accountId: string,
    settings: readonly UserSetting[],
  ): Promise<Result<number>>
  /** Returns the settings of all accounts whose keys begin with this text. Ignores case; "%" and "_" are wildcards. */
  abstract getByKeyPrefix(prefix: string): Promise<Result<UserSetting[]>>
}
