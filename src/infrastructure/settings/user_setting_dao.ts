import type { AppDatabase } from '@/infrastructure/database/app_database'
import type { NewUserSetting, UserSettingRow } from '@/infrastructure/database/tables/user_settings'

/** Stores key-value pairs for each account. */
export class UserSettingDao {
  constructor(private readonly database: AppDatabase) {}

  async upsert(setting: NewUserSetting): Promise<void> {
    await this.database.upsert('user_settings', setting)
  }

  findByUserIdAndKey(userId: string, key: string): Promise<UserSettingRow | null> {
    return this.database.first('SELECT * FROM user_settings WHERE user_account_id=? AND setting_key=?', [
      userId,
      key,
    ])
  }

  /** Returns the settings of all accounts whose key begins with the prefix. Ignores case; "%" and "_" are wildcards. */
  findByKeyPrefix(prefix: string): Promise<UserSettingRow[]> {
    return this.database.all('SELECT * FROM user_settings WHERE setting_key LIKE ?', [`${prefix}%`])
  }

  /** Returns how many settings were deleted. */
  async deleteByUserIdAndKey(userId: string, key: string): Promise<number> {
    const { changes } = await this.database.run(
      'DELETE FROM user_settings WHERE user_account_id = ? AND setting_key = ?',
      [userId, key],
    )
    return changes
  }

  /** Deletes each setting that still has the given value. A setting that was changed since then stays. */
  async deleteBatchIfUnchanged(
    userId: string,
    settings: readonly { key: string; value: string }[],
  ): Promise<number> {
    if (settings.length === 0) return 0
    if (settings.length > 100) throw new RangeError(`settings: Maximum 100, not ${settings.length}`)
    const { changes } = await this.database.run(
      `WITH confirmed(setting_key, value) AS (VALUES ${settings.map(() => '(?, ?)').join(', ')})
       DELETE FROM user_settings
       WHERE user_account_id = ?
         AND setting_key IN (SELECT setting_key FROM confirmed)
         AND (setting_key, value) IN (SELECT setting_key, value FROM confirmed)`,
      [...settings.flatMap(({ key, value }) => [key, value]), userId],
    )
    return changes
  }

  /** Stores a time in milliseconds, unless a later one is stored already. */
  async extendDeadline(userId: string, key: string, deadline: number): Promise<void> {
    await this.database.run(
      `INSERT INTO user_settings(user_account_id,setting_key,value)
       VALUES(?,?,?) ON CONFLICT(user_account_id,setting_key) DO UPDATE SET
       value=CAST(MAX(CAST(user_settings.value AS INTEGER),CAST(excluded.value AS INTEGER)) AS TEXT)`,
      [userId, key, String(deadline)],
    )
  }
}
