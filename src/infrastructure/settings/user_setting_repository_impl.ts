/*
 * Offers the stored settings to the domain, with UserSettingDao doing the database work. Every
 * operation goes through `run`, where the guard turns a thrown error into a failed Result. Rows
 * are converted to domain objects on the way out, and each successful write is announced on
 * `saved`.
 */
import { Subject } from 'rxjs'
import type { Guard } from '@/core/errors/guard'
import type { Result } from '@/core/errors/result'
import type { UserSetting } from '@/domain/settings/user_setting'
import { type UserSettingKey, UserSettingRepository } from '@/domain/settings/user_setting_repository'
import type { UserSettingRow } from '@/infrastructure/database/tables/user_settings'
import type { UserSettingDao } from './user_setting_dao'

export class UserSettingRepositoryImpl extends UserSettingRepository {
  /**
   * A plain Subject keeps no history, so a subscriber hears only of writes made after it has
   * subscribed. Deletions are not announced.
   */
  private readonly savings = new Subject<UserSetting>()
  readonly saved = this.savings.asObservable()

  constructor(
    private readonly settings: UserSettingDao,
    private readonly guard: Guard,
  ) {
    super()
  }

  get({ accountId, key }: UserSettingKey): Promise<Result<UserSetting | null>> {
    return this.run('getSetting', async () => {
      const row = await this.settings.findByUserIdAndKey(accountId, key)
      // A missing row stays null, which makes "not stored" a successful result and not a failure.
      return row && toUserSetting(row)
    })
  }

  upsert(setting: UserSetting): Promise<Result<void>> {
    const { accountId, key, value } = setting
    return this.run('upsert', async () => {
      await this.settings.upsert({ user_account_id: accountId, setting_key: key, value })
      // Comes after the awaited write, so a setting that the database refuses is never announced.
      this.savings.next(setting)
    })
  }

  delete({ accountId, key }: UserSettingKey): Promise<Result<void>> {
    return this.run('deleteSetting', async () => {
      // The number of deleted rows is dropped, so deleting a missing setting succeeds as well.
      await this.settings.deleteByUserIdAndKey(accountId, key)
    })
  }

  deleteBatchIfUnchanged(accountId: string, settings: readonly UserSetting[]): Promise<Result<number>> {
    return this.run('deleteBatchIfUnchanged', async () => {
      // Must come before the deletion, because the DAO receives only keys and values for one
      // account and would not notice a setting of another. An empty list passes and deletes
      // nothing.
      if (settings.some((setting) => setting.accountId !== accountId)) {
        throw new RangeError('Delete confirmation belongs to another account')
      }
      return this.settings.deleteBatchIfUnchanged(accountId, settings)
    })
  }

  getByKeyPrefix(prefix: string): Promise<Result<UserSetting[]>> {
    return this.run('getByKeyPrefix', async () =>
      (await this.settings.findByKeyPrefix(prefix)).map(toUserSetting),
    )
  }

  private run<T>(operation: string, action: () => Promise<T>): Promise<Result<T>> {
    return this.guard.runAsync(action, { context: `UserSettingRepository.${operation}` })
  }
}

function toUserSetting(row: UserSettingRow): UserSetting {
  return { accountId: row.user_account_id, key: row.setting_key, value: row.value }
}
